import type { formattedText } from "../../../../protocol/generated/td.ts";
import { presentTime } from "../../../base/presentTime.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import { composedText } from "../sending/composedText.ts";
import type { EditBeginning } from "./FormContents.ts";
import { unfinishedForm, unfinishedPlaces } from "./UnfinishedForm.ts";

/** New texts for a chat's messages that the user hasn't finished, or that Telegram refused. */
export class UnfinishedEdits {
  constructor(
    private readonly td: TdAccount,
    private readonly chatId: number,
  ) {}

  /** The last one that was written at the end. */
  get messageIds(): readonly number[] {
    const ids = unfinishedPlaces(this.td, "edit").flatMap(({ chatId, messageId }) =>
      chatId === this.chatId && messageId !== undefined ? [messageId] : [],
    );
    const timeOf = (id: number) => this.of(id).content?.time ?? 0;
    return ids.sort((a, b) => timeOf(a) - timeOf(b));
  }

  /** Those in a topic; without one those of the whole chat. */
  idsIn(topicId: number | undefined): readonly number[] {
    return this.messageIds.filter((id) => topicId === undefined || this.topicOf(id) === topicId);
  }

  topicOf(id: number): number | undefined {
    return this.of(id).content?.topicId;
  }

  textFor(id: number): ComposedText | undefined {
    const text = this.of(id).content?.text;
    return text && composedText({ text: text.text, entities: TDParse.textEntities(text as formattedText) });
  }

  /** Undefined when the user has seen since what the message says. */
  beginningOf(id: number): EditBeginning | undefined {
    return this.of(id).content?.begun;
  }

  keep(
    { id, topicId }: Pick<ChatMessage, "id" | "topicId">,
    text: ComposedText,
    begun?: EditBeginning,
  ): void {
    this.of(id).keep({ text, topicId, time: presentTime(), begun });
  }

  drop(id: number): void {
    this.of(id).keep(undefined);
  }

  private of(messageId: number) {
    return unfinishedForm(this.td, "edit", { chatId: this.chatId, messageId });
  }
}
