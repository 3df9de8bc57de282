import { memo } from "react";
import { AppIcon } from "../components/icons/AppIcon.tsx";
import { PhotoAvatar } from "../components/pictures/PhotoAvatar.tsx";
import { PictureRow } from "../components/rows/PictureRow.tsx";
import { RowTexts } from "../components/rows/RowTexts.tsx";
import { InsetDivider } from "../components/settings/InsetDivider.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import { useAccount } from "../models/useAccount.ts";
import { personSubtitle } from "../people/personSubtitle.ts";
import { usePeople, usePerson } from "../people/usePeople.ts";
import { TDParse } from "../records/TDParse.ts";
import { useTheme } from "../theme/useTheme.ts";
import styles from "./ContactRow.module.css";

export const contactRowHeight = 60;

interface ContactRowProps {
  /** A user's id, or a chat's when below 0. */
  id: number;
  isLast?: boolean;
  /** Among the results of a search: it says more of what it is. */
  isFound?: boolean;
  onOpen: () => void;
}

/** A person, group or channel, as they are now. */
export function ContactRow({ id, isLast = false, isFound = false, onOpen }: ContactRowProps) {
  return (
    <PictureRow padding="0 14px 0 12px" onTap={onOpen}>
      {id > 0 ? <PersonContent id={id} isFound={isFound} /> : <ChatContent id={id} isFound={isFound} />}
      {isFound && <AppIcon icon="chevronRight" size={17} color="var(--color-tertiary-label)" />}
      {!isLast && (
        <div className={styles.divider}>
          <InsetDivider inset={68} />
        </div>
      )}
    </PictureRow>
  );
}

interface ContentProps {
  id: number;
  isFound: boolean;
}

const PersonContent = memo(function PersonContent({ id, isFound }: ContentProps) {
  const { l10n } = useL10n();
  const person = usePerson(id);
  if (!person) return null;
  const status = person.isBot ? l10n("chatsSearchBots") : TDParse.userStatus(person.user);
  return (
    <>
      <PhotoAvatar
        title={person.name}
        photo={person.photo}
        size={44}
        isOnline={person.isOnline && !isFound}
      />
      <RowTexts title={person.name} subtitle={isFound ? personSubtitle(person) : status} />
    </>
  );
});

const ChatContent = memo(function ChatContent({ id, isFound }: ContentProps) {
  const { l10n } = useL10n();
  const { chats } = useAccount();
  const chat = usePeople(id, (people) => people.chat(id));
  const areGroupsRound = useTheme((theme) => theme.circularGroupAvatars);
  const title = chat?.name ?? "";
  const kind = chats.find(id)?.kind === "channel" ? "tabChannels" : "linkHandlerGroupLabel";
  return (
    <>
      <PhotoAvatar title={title} photo={chat?.photo} size={44} isSquare={!areGroupsRound} />
      <RowTexts title={title} subtitle={isFound ? l10n(kind) : ""} />
    </>
  );
});
