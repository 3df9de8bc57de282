import { ChatMessage } from "../../../records/ChatMessage.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import type { ComposerModes } from "../sending/ComposerModes.ts";
import { endOf, isFree, startOf, trimmed, withPublicMentions } from "../sending/composedText.ts";
import { contents, formatted } from "../sending/contents.ts";
import type { Drafts } from "../sending/Drafts.ts";
import { expectedContent } from "../sending/expectedContent.ts";
import { foundEntities } from "../sending/foundEntities.ts";
import type { SendQueue } from "../sending/SendQueue.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/** Changes the text or caption of sent messages. */
export class MessageEditing {
  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly queue: SendQueue,
    private readonly drafts: Drafts,
    private readonly modes: ComposerModes,
  ) {}

  /** Shows the new text at once. When Telegram refuses it, the old one is back and the new one in the field. */
  async edit(id: number, composed: ComposedText): Promise<void> {
    const { window, editing } = this.state;
    const old = editing?.id === id ? editing : window.get(id);
    const isCaption = old !== undefined && ChatMessage.supportsCaptionEdit(old);
    const text = withPublicMentions(this.drafts.withMentions(trimmed(composed)));
    if (text.text === "" && !isCaption) return;
    window.change(id, (message) => withText(message, text));
    const shown = window.get(id);
    if (editing?.id === id) this.modes.leaveEdit();
    this.state.notifyListeners();
    try {
      await this.send(id, text, isCaption);
    } catch (error) {
      // A change that came meanwhile stays.
      if (old && window.get(id) === shown) window.change(id, () => old);
      if (old && !this.state.editTarget && !this.state.isDisposed) {
        this.modes.setEdit(old);
        this.drafts.put(text);
      } else this.drafts.keepAside(text);
      this.state.notifyListeners();
      throw error;
    }
  }

  private async send(id: number, text: ComposedText, isCaption: boolean): Promise<void> {
    const message = { chat_id: this.state.chatId, message_id: id };
    let whole = text;
    await this.queue.ask(
      () =>
        isCaption
          ? this.td.query({ "@type": "editMessageCaption", ...message, caption: formatted(whole) })
          : this.td.query({
              "@type": "editMessageText",
              ...message,
              input_message_content: contents.text(whole),
            }),
      async () => {
        whole = await this.withFound(text);
      },
    );
  }

  private async withFound({ text, entities }: ComposedText): Promise<ComposedText> {
    const all = [...entities];
    for (const entity of text === "" ? [] : await foundEntities(this.td, text)) {
      if (entity.length && isFree(startOf(entity), endOf(entity), all)) all.push(entity);
    }
    return { text, entities: all };
  }
}

/** The message with another text or caption and the same media. */
function withText(old: ChatMessage, text: ComposedText): ChatMessage {
  const content =
    text.text === ""
      ? expectedContent(old.contentType ?? "")
      : expectedContent("messageText", { text: formatted(text) });
  const shown = TDParse.contentText(content);
  const customEmoji = TDParse.customEmojiEntitiesFrom(shown.sourceEntities);
  return { ...old, ...shown, customEmoji, isEdited: true };
}
