import { ChatMessage } from "../../../records/ChatMessage.ts";
import { agreesToPay } from "../../agreesToPay.ts";
import { type ComposedText, emptyText } from "../../model/records/TextEntityInput.ts";
import { trimmed } from "../../model/sending/composedText.ts";
import type { ChatInputBarState } from "../bar/ChatInputBarState.ts";
import { mergeDraft } from "../text/mergeDraft.ts";
import { showRichTextComposerSheet } from "./showRichTextComposerSheet.tsx";

/** Takes what the input field holds, a new message or one being edited, to the sheet for long posts. */
export async function showRichTextComposer(state: ChatInputBarState): Promise<void> {
  const { vm, controller } = state;
  // A draft that came while the sheet is open would take the place of what it keeps there.
  await vm.whenDraftLoaded;
  if (vm.isDisposed) return;
  await state.editor?.finishComposition();
  const { editing, draftRevision } = vm;
  const before = controller.toFormatted();
  let kept = before;

  /** As long as the sheet is open the draft is what it holds, which so outlives the page. */
  const keep = (post: ComposedText) => {
    if (vm.draftRevision !== draftRevision) return;
    kept = post;
    vm.setDraft(post.text, post.entities);
  };
  /** What joined the draft meanwhile, such as a message that was refused. Sending would empty it too. */
  const arrivedText = (): ComposedText => {
    if (vm.draftRevision === draftRevision || vm.editTarget) return emptyText;
    return trimmed(mergeDraft(kept.text, emptyText, vm.draft));
  };
  const deliver = async ({ text, entities }: ComposedText): Promise<boolean> => {
    const mayBeEmpty = editing !== undefined && ChatMessage.supportsCaptionEdit(editing);
    if (text.trim() === "" && !mayBeEmpty) return true;
    if (editing) state.finishEdit(editing, { text, entities });
    else {
      if (!(await agreesToPay(vm))) return false;
      const arrived = arrivedText();
      void vm.sendFormatted(text, entities);
      if (arrived.text !== "") vm.putDraft(arrived);
      controller.forgetHistory();
    }
    return true;
  };
  // The field may be another one by now, which began with what was kept.
  const takeBack = () => {
    if (vm.draftRevision === draftRevision) vm.putDraft(before);
  };

  await showRichTextComposerSheet({
    initialText: before,
    title: editing ? "chatEditMessageTitle" : "composerRichTextMessageTitle",
    submitText: editing ? "messageActionEdit" : "composerSend",
    allowMedia: false,
    maxLength: vm.maxLength,
    onChange: keep,
    onDiscard: takeBack,
    vm,
    accept: deliver,
  });
  state.editor?.focus();
}
