/*
 * Opens the sheet on the text of the input field, and sends the result as a new message or applies
 * it as an edit. While the sheet is open its changes go into the same writing object, which is
 * held until the sheet has closed.
 */
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { maySend } from "../../maySend.ts";
import type { ComposedText } from "../../model/records/TextEntityInput.ts";
import type { ChatInputBarState } from "../bar/ChatInputBarState.ts";
import { showRichTextComposerSheet } from "./showRichTextComposerSheet.tsx";

/** Takes what the input field holds, a new message or one being edited, to the sheet for long posts. */
export async function showRichTextComposer(state: ChatInputBarState): Promise<void> {
  const { vm, controller } = state;
  // Comes before the text is read, which could otherwise lack what an input method is still
  // composing.
  await state.editor?.finishComposition();
  const { writing, editing } = vm;
  const before = writing.text;
  const deliver = async ({ text, entities }: ComposedText): Promise<boolean> => {
    const mayBeEmpty = editing !== undefined && ChatMessage.supportsCaptionEdit(editing);
    if (text.trim() === "" && !mayBeEmpty) return true;
    if (editing) state.finishEdit(editing, { text, entities });
    else {
      // False keeps the sheet open with its text, so nothing is lost when the sending isn't agreed
      // to.
      if (!(await maySend(vm, { kinds: ["text"] }))) return false;
      void vm.sendFormatted(text, entities);
      controller.forgetHistory();
    }
    return true;
  };
  const release = writing.hold();
  await showRichTextComposerSheet({
    initialText: before,
    title: editing ? "chatEditMessageTitle" : "composerRichTextMessageTitle",
    isEdit: editing !== undefined,
    submitText: editing ? "messageActionEdit" : "composerSend",
    allowMedia: false,
    maxLength: vm.maxLength,
    onChange: (text) => {
      writing.text = text;
    },
    onDiscard: () => {
      writing.text = before;
    },
    vm,
    accept: deliver,
  });
  release();
  state.editor?.focus();
}
