import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { previewText } from "../../records/previewText.ts";
import text from "../../theme/text.module.css";
import { useChatScreen } from "../screen/ChatScreen.ts";
import styles from "./PinnedBar.module.css";

/** One of the chat's pinned messages at a time, with the way to it and to the others. */
export function PinnedBar() {
  const { l10n } = useL10n();
  const { model, state } = useChatScreen();
  const message = useSelector(model, (chat) => chat.pinnedMessage);
  const count = useSelector(model, (chat) => chat.pinnedMessages.length);
  const hasNewer = useSelector(model, (chat) => chat.pinnedIndex > 0);
  const hasOlder = useSelector(model, (chat) => chat.hasNextPinnedMessage);
  if (!message) return null;
  const show = (pinned: ChatMessage | undefined) => {
    if (pinned) void state.jumps.toMessage(pinned.id, { isPinned: true }).catch(showFailure);
  };
  const arrow = {
    className: styles.arrow,
    size: 14,
    color: "var(--color-tertiary-label)",
    style: { width: 24, height: 20, padding: "3px 5px" },
  };
  return (
    <section className={styles.bar} aria-label={l10n("chatInfoPinnedHighlights")}>
      <Pressable className={styles.message} onTap={() => show(message)}>
        <span className={styles.mark}>
          <AppIcon icon="check" size={12} />
        </span>
        <span dir="auto" className={classNames(text.callout, text.oneLine)}>
          {previewText(message)}
        </span>
      </Pressable>
      {count > 1 && (
        <span className={styles.arrows}>
          <IconButton
            {...arrow}
            icon="chevronUp"
            label={l10n("chatPinnedNewer")}
            disabled={!hasNewer}
            onTap={() => show(model.previousPinnedMessage())}
          />
          <IconButton
            {...arrow}
            icon="chevronDown"
            label={l10n("chatPinnedOlder")}
            disabled={!hasOlder}
            onTap={() => show(model.nextPinnedMessage())}
          />
        </span>
      )}
      <IconButton
        icon="close"
        label={l10n("commonClose")}
        size={16}
        target={32}
        color="var(--color-tertiary-label)"
        onTap={() => model.dismissPinned()}
      />
    </section>
  );
}
