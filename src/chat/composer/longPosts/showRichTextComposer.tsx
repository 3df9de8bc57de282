import { ChatMessage } from "../../../records/ChatMessage.ts";
import { agreesToPay } from "../../agreesToPay.ts";
import { type ComposedText, emptyText } from "../../model/records/TextEntityInput.ts";
import { joined, trimmed } from "../../model/sending/composedText.ts";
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
  const { editing } = vm;
  const before = controller.toFormatted();
  let revision = vm.draftRevision;
  let kept = before;
  /** What joined the draft meanwhile, such as a message that was refused: it stays there, and is no part of the post. */
  let arrived = emptyText;

  /** False when the draft isn't that of the sheet any more. */
  const follow = (): boolean => {
    if (vm.draftRevision === revision) return true;
    if (editing || vm.editTarget) return false;
    arrived = both(arrived, trimmed(mergeDraft(kept.text, emptyText, vm.draft)));
    revision = vm.draftRevision;
    return true;
  };
  /** As long as the sheet is open the draft has what it holds, which so outlives the page. */
  const keep = (post: ComposedText) => {
    if (!follow()) return;
    kept = both(arrived, post);
    vm.setDraft(kept.text, kept.entities);
  };
  const deliver = async ({ text, entities }: ComposedText): Promise<boolean> => {
    const mayBeEmpty = editing !== undefined && ChatMessage.supportsCaptionEdit(editing);
    if (text.trim() === "" && !mayBeEmpty) return true;
    if (editing) state.finishEdit(editing, { text, entities });
    else {
      if (!(await agreesToPay(vm))) return false;
      follow();
      void vm.sendFormatted(text, entities);
      if (arrived.text !== "") vm.putDraft(arrived);
      controller.forgetHistory();
    }
    return true;
  };
  // The field may be another one by now, which began with what was kept.
  const takeBack = () => {
    if (follow()) vm.putDraft(both(before, arrived));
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

const both = (first: ComposedText, second: ComposedText) =>
  second.text.trim() === "" ? first : joined(first, second);
