import { sameData } from "../../../base/sameData.ts";
import type { Account } from "../../../models/Account.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TextEntityInput } from "../records/TextEntityInput.ts";
import { editableText, endOf, startOf, without } from "../sending/composedText.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { Writing } from "./Writing.ts";

/** What the next text is: a message, a reply or another version of a sent one. */
export class ComposerModes {
  private readonly writing: Writing;

  constructor(
    private readonly state: ConversationState,
    private readonly account: Account,
  ) {
    const { writing } = state;
    this.writing = writing;
    let { answered, edited } = writing;
    state.resources.add(
      writing.addListener(() => {
        // Whoever shows the conversation needn't hear of every letter.
        if (answered === writing.answered && edited === writing.edited) return;
        ({ answered, edited } = writing);
        state.notifyListeners();
      }),
    );
    let { editing } = state;
    state.resources.add(
      state.addListener(() => {
        const before = editing;
        ({ editing } = state);
        if (!before || !editing || editing === before || editing.id !== before.id) return;
        if (!sameData(editableText(before), editableText(editing))) writing.renewEdit(editing);
      }),
    );
  }

  /** The user goes on answering what they were answering when the program ended. */
  async resume(): Promise<void> {
    const { state, writing } = this;
    const kept = writing.keptAnswer.content;
    if (!kept || writing.answered) return;
    const { messageId: message_id, mentionedId } = kept;
    const reply = await this.account.td.ask({ "@type": "getMessage", chat_id: state.chatId, message_id });
    const message = reply && TDParse.message(reply);
    const isWanted = writing.keptAnswer.content === kept && !writing.edited;
    if (message && isWanted) writing.setAnswered(message, mentionedId);
  }

  setReply(message: ChatMessage | undefined): void {
    if (message) this.writing.endEdit(false);
    this.cancelReply();
    const isMentioned = message && this.state.isGroup && !message.isOutgoing && this.mention(message);
    this.writing.setAnswered(message, isMentioned ? message.senderId : undefined);
  }

  setEdit(message: ChatMessage | undefined): void {
    this.writing.endEdit(!message);
    if (!message) return;
    this.cancelReply();
    this.takeOverEdit(message);
    this.writing.beginEdit(message);
  }

  /** A message is edited in one place at a time: what its chat's or topic's field has made of it goes on elsewhere. */
  takeOverEdit({ id, topicId }: ChatMessage): void {
    for (const topic of [undefined, topicId]) {
      const writing = Writing.of(this.account, this.state.chatId, topic);
      if (writing.edited?.id === id) writing.endEdit(false);
    }
  }

  /** Puts the message's sender into the text, unless they are there; a chat can't be mentioned. */
  mention({ senderName, senderId: user_id = 0 }: ChatMessage): boolean {
    const name = senderName?.trim();
    const { text, entities } = this.writing.text;
    const label = `@${name}`;
    const isThere = entities.some(
      (one) => isOf(one, user_id) && text.slice(startOf(one), endOf(one)) === label,
    );
    if (!name || user_id <= 0 || isThere) return false;
    const type = { "@type": "textEntityTypeMentionName", user_id } as const;
    this.writing.rewrite((before) => {
      const start = before.text === "" || before.text.endsWith(" ") ? before.text : `${before.text} `;
      const mention = { "@type": "textEntity", offset: start.length, length: label.length, type } as const;
      return { text: `${start}${label} `, entities: [...before.entities, mention] };
    });
    return true;
  }

  /** The messages are gone. */
  forget(ids: readonly number[]): void {
    const { answered } = this.writing;
    if (answered && ids.includes(answered.id)) this.writing.setAnswered(undefined);
    if (!this.state.isFeed) this.writing.releaseEdits(ids);
  }

  /** The name that came with the answer goes with it, and the blank after it. */
  private cancelReply(): void {
    const { writing } = this;
    const { mentionedId } = writing;
    writing.setAnswered(undefined);
    if (mentionedId === undefined) return;
    writing.rewrite((text) => {
      const mention = text.entities.find((one) => isOf(one, mentionedId));
      const end = mention ? endOf(mention) : 0;
      return mention ? without(text, startOf(mention), text.text[end] === " " ? end + 1 : end) : text;
    });
  }
}

const isOf = ({ type }: TextEntityInput, userId: number) =>
  type?.["@type"] === "textEntityTypeMentionName" && type.user_id === userId;
