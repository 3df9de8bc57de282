import { useState } from "react";
import { UnreadBadge } from "../badge/UnreadBadge.tsx";
import { FrostedCard } from "../frosted/FrostedCard.tsx";
import { ChatName } from "../labels/ChatName.tsx";
import { ChatPreviewText } from "../labels/ChatPreviewText.tsx";
import { EmptyState } from "../labels/EmptyState.tsx";
import { LastMessageTime } from "../labels/LastMessageTime.tsx";
import { RedDot } from "../labels/RedDot.tsx";
import { RoleTag } from "../labels/RoleTag.tsx";
import { SystemBanner } from "../labels/SystemBanner.tsx";
import { TimeSeparator } from "../labels/TimeSeparator.tsx";
import styles from "./Gallery.module.css";
import { Section } from "./Section.tsx";

const secretChat = -1_999_999_999_969;

export function LabelSamples() {
  const [unread, setUnread] = useState(12);
  return (
    <>
      <Section title="Badges and tags">
        <FrostedCard className={styles.badgeRow}>
          {[1, 7, 42, 150].map((count) => (
            <UnreadBadge key={count} count={count} />
          ))}
          <UnreadBadge count={5} muted />
          <RedDot />
          <RedDot muted />
        </FrostedCard>
        <div className={styles.row} style={{ marginTop: 14 }}>
          <RoleTag memberRole="owner" />
          <RoleTag memberRole="admin" />
          <RoleTag memberRole="member" />
          <RoleTag memberRole="member" label="Night shift" />
          <span data-sample="pull">
            <UnreadBadge count={unread} onDismiss={() => setUnread(0)} />
          </span>
          {unread === 0 ? "read" : "pull it off"}
        </div>
      </Section>
      <Section title="Names">
        <div className={styles.stack} style={{ width: 200 }}>
          {[
            "Mina",
            "Wilhelmina Oostenbroek van der Waals",
            "מירה לוי",
            "عبد الرحمن بن عبد العزيز الهاشمي",
          ].map((name) => (
            <ChatName key={name} chatId={secretChat} name={name} />
          ))}
          <ChatName chatId={1} name="Mina" />
        </div>
      </Section>
      <Section title="Lines">
        <div className={styles.stack}>
          <ChatPreviewText
            sender="Mina"
            preview={"See you\nat eight then? I bring the plates and the long table"}
          />
          <ChatPreviewText preview="commonUiMentionMeBadge Can you have a look?" />
          <ChatPreviewText isDraft preview="Dear all," />
          <LastMessageTime label="12:30" isFailed />
        </div>
        <TimeSeparator time={1_760_000_000} />
        <SystemBanner text="Mina changed the group's photo, and wrote a line that is long enough to be broken" />
      </Section>
      <Section title="Nothing to see">
        <div className={styles.stack}>
          <div style={{ height: 130 }}>
            <EmptyState title="No messages yet" icon="chats" />
          </div>
          <EmptyState title="Nothing found" icon="search" compact />
        </div>
      </Section>
    </>
  );
}
