import { memo, type ReactNode } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { LastMessageTime } from "../../components/labels/LastMessageTime.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { TDImage } from "../../components/pictures/TDImage.tsx";
import { TapTarget } from "../../components/rows/TapTarget.tsx";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { useDateText } from "../../l10n/useDateText.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Person } from "../../people/Person.ts";
import { personSubtitle } from "../../people/personSubtitle.ts";
import { usePerson } from "../../people/usePeople.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import text from "../../theme/text.module.css";
import row from "../list/row/ChatRowView.module.css";
import { ChatRowView } from "../list/row/ChatRowView.tsx";
import { GroupAssistantRow } from "../list/row/GroupAssistantRow.tsx";
import { messageLook } from "./messageLook.ts";
import type { ChatHit, SearchHit } from "./SearchHit.ts";
import styles from "./SearchHitRow.module.css";

interface SearchHitRowProps {
  hit: SearchHit;
  onOpen: () => void;
}

export function SearchHitRow({ hit, onOpen }: SearchHitRowProps) {
  // A pinned chat has a border of its own.
  const isCard = hit.kind === "chat" && hit.chat.isPinned;
  return (
    <TapTarget onTap={onOpen}>
      <HitContent hit={hit} />
      {!isCard && (
        <div className={styles.divider}>
          <InsetDivider inset={78} />
        </div>
      )}
    </TapTarget>
  );
}

const HitContent = memo(function HitContent({ hit }: { hit: SearchHit }) {
  switch (hit.kind) {
    case "chat":
      return <ChatHitRow hit={hit} />;
    case "archive":
      return <ArchiveRow />;
    case "user":
      return <PersonHitRow found={hit.user} />;
    case "message":
      return <MessageHitRow message={hit.message} />;
  }
});

interface PlainRowProps {
  thumbnail: ReactNode;
  title: string;
  subtitle: string;
  children?: ReactNode;
}

function PlainRow({ thumbnail, title, subtitle, children }: PlainRowProps) {
  return (
    <div className={row.row}>
      <span className={styles.thumbnail}>{thumbnail}</span>
      <span className={classNames(text.lines, row.texts)}>
        <span dir="auto" className={classNames(styles.line, text.oneLine, styles.title, text.bodyLarge)}>
          {title}
        </span>
        <span dir="auto" className={classNames(styles.line, text.oneLine, styles.subtitle, text.footnote)}>
          {subtitle}
        </span>
      </span>
      {children}
    </div>
  );
}

function PersonHitRow({ found }: { found: Person }) {
  const person = usePerson(found.id) ?? found;
  const avatar = <PhotoAvatar title={person.name} photo={person.photo} size={54} />;
  return <PlainRow thumbnail={avatar} title={person.name} subtitle={personSubtitle(person)} />;
}

const MessageHitRow = memo(function MessageHitRow({ message }: { message: ChatMessage }) {
  const { listLabel } = useDateText();
  const { chats } = useAccount();
  const source = useSelector(chats, () => chats.find(message.chatId ?? 0));
  const look = messageLook(message, source);
  const thumbnail = <MessageThumbnail look={look} isVideo={message.video !== undefined} />;
  return (
    <PlainRow thumbnail={thumbnail} title={look.title} subtitle={look.subtitle}>
      <span className={row.end}>
        <LastMessageTime label={listLabel(message.date)} />
      </span>
    </PlainRow>
  );
});

/** The chat as it is now: it may be read or written in while it stands among the results. */
function ChatHitRow({ hit: { chat } }: { hit: ChatHit }) {
  const { chats } = useAccount();
  return <ChatRowView chat={useSelector(chats, () => chats.find(chat.chatId) ?? chat)} />;
}

function ArchiveRow() {
  const { chats } = useAccount();
  const archived = useSelector(chats, () => chats.list("archive"));
  return <GroupAssistantRow chats={archived} />;
}

function MessageThumbnail({ look, isVideo }: { look: ReturnType<typeof messageLook>; isVideo: boolean }) {
  if (!look.picture) {
    return (
      <span
        className={styles.icon}
        style={{ background: `rgb(from ${look.tint} r g b / 0.14)`, color: look.tint }}
      >
        <AppIcon icon={look.icon} size={26} />
      </span>
    );
  }
  return (
    <>
      <TDImage image={look.picture} cornerRadius={12} className={styles.picture} />
      {isVideo && (
        <span className={styles.play}>
          <AppIcon icon="playSolid" size={12} />
        </span>
      )}
    </>
  );
}
