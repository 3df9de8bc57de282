import { useSelector } from "../../../base/useSelector.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { ChatPreviewText } from "../../../components/labels/ChatPreviewText.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { captionOf } from "../../../media/shared/captionOf.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { previewText } from "../../../records/previewText.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import styles from "./ChatInputBar.module.css";
import type { ChatInputBarState } from "./ChatInputBarState.ts";

/** The message that is being edited, or else answered. */
export function ComposerBanner({ state }: { state: ChatInputBarState }) {
  const { vm } = state;
  const { l10n } = useL10n();
  const editing = useSelector(vm, (model) => model.editing);
  const answered = useSelector(vm, (model) => model.replyTo);
  const answeredName = useSelector(vm, (model) => model.replyTo && nameOfWriter(model, model.replyTo));
  const isShown = editing !== undefined || answered !== undefined;
  const title = l10n("chatEditMessageTitle");
  return (
    <div className={styles.banner} data-empty={!isShown || undefined}>
      {editing && <AppIcon icon="pencil" size={16} color="var(--brand)" />}
      {/* It stands there before it has words, so that screen readers hear them come. */}
      <span className={styles.line} aria-live="polite">
        {editing ? (
          <ChatPreviewText sender={title} preview={captionOf(editing) || title} />
        ) : (
          answered && <ChatPreviewText sender={answeredName} preview={previewText(answered)} />
        )}
      </span>
      {isShown && (
        <IconButton
          icon="close"
          label={l10n("countryPickerCancel")}
          size={18}
          target={28}
          onTap={() => state.endBanner()}
        />
      )}
    </div>
  );
}

function nameOfWriter({ meName, title }: ChatViewModel, message: ChatMessage): string {
  const isOwn = message.isOutgoing && (message.senderId ?? 0) >= 0;
  return isOwn ? meName : message.senderName || title;
}
