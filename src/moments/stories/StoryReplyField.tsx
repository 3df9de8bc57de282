import { useState } from "react";
import { ReplyDraft } from "../../chat/replies/ReplyDraft.ts";
import { ReplyField } from "../../chat/replies/ReplyField.tsx";
import { showToast } from "../../components/overlay/showToast.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { usePeople } from "../../people/usePeople.ts";
import type { Story } from "./Story.ts";
import { StoryReply } from "./StoryReply.ts";
import styles from "./StoryReplyField.module.css";

interface StoryReplyFieldProps {
  story: Story;
  /** The user begins to write, or has done so. */
  onWriting: (isWriting: boolean) => void;
  onSent: () => void;
}

export function StoryReplyField({ story, onWriting, onSent }: StoryReplyFieldProps) {
  const { t } = useL10n();
  const account = useAccount();
  const { td, people } = account;
  const name = usePeople(story.chatId, () => people.chat(story.chatId)?.name) || t("momentsUnknown");
  const [reply] = useState(() => new StoryReply(account, story));
  // Messages have positive ids.
  const [draft] = useState(() => ReplyDraft.of(td, story.chatId, -story.id));
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only notes what happens to the field in it
    <div
      className={styles.field}
      onFocus={() => onWriting(true)}
      // Whoever leaves the window goes on when they come back: the field is still the active one.
      onBlur={({ currentTarget }) => onWriting(currentTarget.contains(document.activeElement))}
    >
      <ReplyField
        thread={reply}
        draft={draft}
        hint={t("momentsReplyToPlaceholder", { value1: name })}
        onSent={onSent}
        onArrived={() => showToast("momentsReplied")}
      />
    </div>
  );
}
