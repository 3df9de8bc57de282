import { ChatMessage } from "../../../records/ChatMessage.ts";
import { agreesToPay } from "../../agreesToPay.ts";
import type { ComposedText } from "../../model/records/TextEntityInput.ts";
import type { ChatInputBarState } from "../bar/ChatInputBarState.ts";
import { SheetDraft } from "./SheetDraft.ts";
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
  const draft = new SheetDraft(vm, before);
  const deliver = async ({ text, entities }: ComposedText): Promise<boolean> => {
    const mayBeEmpty = editing !== undefined && ChatMessage.supportsCaptionEdit(editing);
    if (text.trim() === "" && !mayBeEmpty) return true;
    if (editing) state.finishEdit(editing, { text, entities });
    else {
      if (!(await agreesToPay(vm))) return false;
      const arrived = draft.takeArrived();
      void vm.sendFormatted(text, entities);
      if (arrived.text !== "") vm.putDraft(arrived);
      controller.forgetHistory();
    }
    return true;
  };
  await showRichTextComposerSheet({
    initialText: before,
    title: editing ? "chatEditMessageTitle" : "composerRichTextMessageTitle",
    submitText: editing ? "messageActionEdit" : "composerSend",
    allowMedia: false,
    maxLength: vm.maxLength,
    onChange: draft.keep,
    onDiscard: draft.takeBack,
    vm,
    accept: deliver,
  });
  state.editor?.focus();
}
