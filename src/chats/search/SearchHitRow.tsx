import { memo } from "react";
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
import { personSubtitle } from "../../people/personSubtitle.ts";
import text from "../../theme/text.module.css";
import row from "../list/row/ChatRowView.module.css";
import { ChatRowView } from "../list/row/ChatRowView.tsx";
import { GroupAssistantRow } from "../list/row/GroupAssistantRow.tsx";
import type { ChatHit, MessageHit, SearchHit } from "./SearchHit.ts";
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
  const { listLabel } = useDateText();
  if (hit.kind === "chat") return <ChatHitRow hit={hit} />;
  if (hit.kind === "archive") return <ArchiveRow />;
  const isUser = hit.kind === "user";
  return (
    <div className={row.row}>
      <span className={styles.thumbnail}>
        {isUser ? (
          <PhotoAvatar title={hit.user.name} photo={hit.user.photo} size={54} />
        ) : (
          <MessageThumbnail hit={hit} />
        )}
      </span>
      <span className={classNames(text.lines, row.texts)}>
        <span dir="auto" className={classNames(styles.line, text.oneLine, styles.title, text.bodyLarge)}>
          {isUser ? hit.user.name : hit.title}
        </span>
        <span dir="auto" className={classNames(styles.line, text.oneLine, styles.subtitle, text.footnote)}>
          {isUser ? personSubtitle(hit.user) : hit.subtitle}
        </span>
      </span>
      {!isUser && (
        <span className={row.end}>
          <LastMessageTime label={listLabel(hit.date)} />
        </span>
      )}
    </div>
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

function MessageThumbnail({ hit }: { hit: MessageHit }) {
  if (!hit.picture) {
    return (
      <span
        className={styles.icon}
        style={{ background: `rgb(from ${hit.tint} r g b / 0.14)`, color: hit.tint }}
      >
        <AppIcon icon={hit.icon} size={26} />
      </span>
    );
  }
  return (
    <>
      <TDImage image={hit.picture} cornerRadius={12} className={styles.picture} />
      {hit.isVideo && (
        <span className={styles.play}>
          <AppIcon icon="playSolid" size={12} />
        </span>
      )}
    </>
  );
}
