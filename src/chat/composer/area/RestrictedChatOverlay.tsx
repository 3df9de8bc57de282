/*
 * Covers a chat with a dialog while the model says it is restricted, and offers to leave it or to
 * acknowledge that. Both ways end in `onClose`, but leaving gets there only after `vm.leaveChat()`
 * succeeded.
 */
import { useId } from "react";
import { useIsShown } from "../../../base/useIsShown.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { showFailure } from "../../../components/overlay/showFailure.ts";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { groupText } from "../../../l10n/groupText.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import styles from "./RestrictedChatOverlay.module.css";

interface RestrictedChatOverlayProps {
  vm: ChatViewModel;
  /** Closes the conversation. */
  onClose: () => void;
}

/** Covers a conversation that Telegram closed for a violation of its terms; nothing else shows it. */
export function RestrictedChatOverlay({ vm, onClose }: RestrictedChatOverlayProps) {
  // The card is a component of its own so that it mounts when the restriction comes, which is when
  // its `autoFocus` has to work.
  const isRestricted = useSelector(vm, (model) => model.isTosRestricted);
  return isRestricted ? <RestrictedChatCard vm={vm} onClose={onClose} /> : null;
}

function RestrictedChatCard({ vm, onClose }: RestrictedChatOverlayProps) {
  const { l10n } = useL10n();
  const title = useId();
  const isShown = useIsShown();
  const { isChannel } = vm;
  // The card may be gone when the wait ends, so the ref is read afterwards, in both outcomes: then
  // nothing is closed and no failure shown. If leaving fails while it is shown, the card stays and
  // the user can try again.
  const leave = async () => {
    try {
      await vm.leaveChat();
      if (isShown.current) onClose();
    } catch (error) {
      if (isShown.current) showFailure(error, groupText("chatRestrictedLeaveFailed", isChannel));
    }
  };
  // The first focus goes to the acknowledgement, not to leaving. The title's id comes from
  // `useId`, so the label can't point to another element.
  return (
    <div className={styles.scrim}>
      <div className={styles.card} role="alertdialog" aria-modal aria-labelledby={title}>
        <h2 id={title} className={styles.title}>
          {l10n("chatRestrictedTitle")}
        </h2>
        <p className={styles.text}>{l10n(groupText("chatRestrictedTelegramTosMessage", isChannel))}</p>
        <div className={styles.buttons}>
          <Pressable className={styles.leave} onTap={() => void leave()}>
            {l10n(groupText("chatInfoLeaveGroup", isChannel))}
          </Pressable>
          <Pressable className={styles.acknowledge} autoFocus onTap={onClose}>
            {l10n("chatRestrictedAcknowledge")}
          </Pressable>
        </div>
      </div>
    </div>
  );
}
