import { useSelector } from "../../../base/useSelector.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { copyText } from "../../../components/copyText.ts";
import { askToDiscard } from "../../../components/overlay/askToDiscard.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import styles from "./UnsentText.module.css";

/** What somebody was writing when nothing could be sent any more: it can still be copied, or thrown away. */
export function UnsentText({ vm }: { vm: ChatViewModel }) {
  const { l10n } = useL10n();
  const canSend = useSelector(vm, (model) => model.canSendMessages);
  const text = useSelector(vm.writing, (writing) => writing.message.text);
  if (canSend || text.trim() === "") return null;
  const discard = async () => {
    if (await askToDiscard()) vm.discardDraft();
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: it has nothing of a form
    <div role="group" className={styles.unsent} aria-label={l10n("composerUnsentText")}>
      <IconButton
        icon="trash"
        size={18}
        label={l10n("richTextComposerDiscard")}
        onTap={() => void discard()}
      />
      <p className={styles.text}>{text}</p>
      <IconButton
        icon="copy"
        size={18}
        label={l10n("messageActionCopy")}
        onTap={() => void copyText(text, "topicPostContentCopied")}
      />
    </div>
  );
}
