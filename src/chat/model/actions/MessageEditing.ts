import type { Message } from "../../../../protocol/generated/td.ts";
import { sameData } from "../../../base/sameData.ts";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { TDParse } from "../../../records/TDParse.ts";
import { messageRights } from "../../../tdlib/messageRights.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import type { Transcript } from "../history/Transcript.ts";
import type { TextEdits } from "../outbox/edits/TextEdits.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import { editableText, trimmed, withPublicMentions } from "../sending/composedText.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import type { ComposerModes } from "../writing/ComposerModes.ts";
import type { UnfinishedEdits } from "../writing/UnfinishedEdits.ts";
import type { EditBasis } from "../writing/Writing.ts";

/** Changes the text or caption of sent messages. */
export class MessageEditing {
  private readonly unfinished: UnfinishedEdits;

  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
    private readonly edits: TextEdits,
    transcript: Transcript,
    private readonly modes: ComposerModes,
  ) {
    this.unfinished = state.writing.edits;
    state.resources.add(
      edits.news.listen(({ messageId, message, isRefused = false }) => {
        const shown = state.window.get(messageId);
        const record = message ? TDParse.message(message) : shown;
        if (shown && record) transcript.rename(messageId, record);
        if (isRefused && transcript.wasRemoved(messageId)) modes.forget([messageId]);
        else if (isRefused && record) void this.goOn(record, () => state.writing.text.text.trim() === "");
        state.notifyListeners();
      }),
    );
  }

  /**
   * Shows the new text at once. When Telegram refuses it, the old one is back and the new one waits; so it is when others
   * have changed the message since the user began with it.
   */
  async edit(id: number, composed: ComposedText, given?: EditBasis): Promise<void> {
    const { window, editing, writing } = this.state;
    const basis = given ?? (editing?.id === id ? writing.editBasis : undefined);
    const old = basis?.target ?? window.get(id);
    const isCaption = old !== undefined && ChatMessage.supportsCaptionEdit(old);
    const text = withPublicMentions(trimmed(composed));
    if (text.text === "" && !isCaption) return;
    if (editing?.id === id) writing.endEdit(true);
    this.unfinished.drop(id);
    const before = old && editableText(old);
    if (basis && before && sameData(trimmed(before), trimmed(composed))) return;
    const { text: seen, time: date } = basis?.begun ?? { text: before?.text, time: this.td.clock.now };
    const known = seen === undefined ? [] : [seen];
    await this.edits.add({ messageId: id, topicId: old?.topicId, isCaption, known, date }, text);
  }

  /** For a sheet on which the message is edited. */
  unfinishedOf(message: ChatMessage) {
    const { unfinished } = this;
    this.modes.takeOverEdit(message);
    const basis = this.state.writing.basisOf(message);
    return {
      basis,
      content: unfinished.textFor(message.id),
      keep(text: ComposedText | undefined): void {
        if (text && !sameData(text, editableText(message))) unfinished.keep(message, text, basis.begun);
        else unfinished.drop(message.id);
      },
    };
  }

  /** The chat is open again: the user goes on with the message that was being edited last. */
  async resume(): Promise<void> {
    const { state } = this;
    for (const message_id of this.unfinished.messageIds.toReversed()) {
      const request = { "@type": "getMessage", chat_id: state.chatId, message_id } as const;
      const answer = await this.td.query(request).catch((error: unknown) => error);
      if (state.isDisposed) return;
      if (TdError.saysDeleted(answer)) this.modes.forget([message_id]);
      else if (!(answer instanceof Error)) {
        const message = TDParse.message(answer as Message);
        if (message) await this.goOn(message, () => !state.writing.isTouched);
      }
    }
  }

  /**
   * Who is writing something else goes on, and finds the text when the message is edited again. After two days nobody can
   * change it any more: then it becomes a new text, as soon as there is no other.
   */
  private async goOn(message: ChatMessage, isFree: () => boolean): Promise<void> {
    const { state, td } = this;
    const { writing } = state;
    const [rights] = await messageRights(td, state.chatId, [message.id]);
    if (!isFree() || state.isDisposed || state.isFeed || !state.isHere(message)) return;
    if (rights?.can_be_edited === false) {
      // Nor can anybody who was put out of the group, and may be back.
      if (state.canSendMessages && writing.message.text.trim() === "") writing.releaseEdits([message.id]);
    } else if (!(writing.edited || writing.answered || writing.isHeld)) this.modes.setEdit(message);
  }
}
