import type * as td from "../../protocol/generated/td.ts";
import type { AnswerRule } from "../../simulator/AnswerRules.ts";
import { textContent } from "../../simulator/content/contentOf.ts";
import { siteAddress } from "../../simulator/content/links.ts";
import { photoOf } from "../../simulator/content/pictures.ts";
import { make } from "../../simulator/core/make.ts";
import { pick } from "../../simulator/core/random.ts";
import { readUpTo } from "../../simulator/requests/chats.ts";
import { changeContent, deleteFrom } from "../../simulator/requests/messageActions.ts";
import type { Portions } from "../../simulator/SimulatorOptions.ts";
import { arrive } from "../../simulator/state/arrive.ts";
import type { Chat } from "../../simulator/state/Chat.ts";
import { readTopic, topicIn } from "../../simulator/state/topics.ts";
import type { World } from "../../simulator/state/World.ts";
import { plainText } from "../../simulator/text/plainText.ts";
import { textOfContent } from "../../simulator/text/textOfContent.ts";
import { fromUser } from "../../simulator/world/message.ts";
import type { TdUpdate } from "../../src/tdlib/TdUpdate.ts";

/** Each message has a word that no other has. In a row it may follow a name without a blank. */
export const wordPattern = /m\d+\./;

const line = "They came late, sat down by the water and talked until the lamps went out. ";
const lengths = [0, 0, 0, 0, 1, 1, 1, 1, 2, 2, 4, 4, 8, 25];
const pictures = ["harbour", "mountain", "city", "bread", "lake"];
/** Of what is changed or deleted, all lies among so many last messages. */
const recent = 40;

/** A message as Telegram has it. */
export interface Known {
  readonly id: number;
  readonly word: string;
  readonly isOwn: boolean;
}

/** What Telegram knows of the chat. */
export interface Truth {
  /** Those with a word, the oldest first. */
  readonly messages: readonly Known[];
  /** The newest of them that the program was told of. */
  readonly newest: Known | undefined;
  readonly lastRead: number;
}

/** Everybody else in a chat, and the user's other devices. Lives in the page, beside the simulated Telegram. */
export class Others {
  private readonly chat: Chat;
  private readonly sender: Pick<td.message, "sender_id" | "is_channel_post">;
  private readonly topic: td.MessageTopic | undefined;
  private words = 0;
  private underWay = 0;
  private toldTo = 0;

  constructor(
    private readonly world: World,
    title: string,
    private readonly topicId: number | undefined,
    private readonly seed: number,
  ) {
    this.chat = [...world.chats.all].find(({ record }) => record.title === title)!;
    for (const { is_outgoing, sender_id, is_channel_post } of this.chat.messages.backwards(2 ** 53 - 1)) {
      if (is_outgoing) continue;
      this.sender = { sender_id, is_channel_post };
      break;
    }
    if (topicId) this.topic = { "@type": "messageTopicForum", forum_topic_id: topicId };
    this.sender ??= {
      sender_id: { "@type": "messageSenderUser", user_id: this.chat.id },
      is_channel_post: false,
    };
  }

  /** So many messages that were read, and then others that weren't. */
  async begin(read: number, unread: number): Promise<void> {
    await this.tellAll(read);
    this.readTo(this.chat.messages.newest!.id);
    await this.tellAll(unread);
  }

  truth(): Truth {
    const { chat, topicId } = this;
    const { last_read_inbox_message_id: lastRead } = topicId ? topicIn(chat, topicId) : chat.record;
    const sent = chat.messages.written.filter(({ sending_state }) => !sending_state);
    const messages = sent.flatMap(({ id, content, is_outgoing: isOwn }) => {
      const [word] = wordPattern.exec(textOfContent(content)) ?? [];
      return word ? { id, word, isOwn } : [];
    });
    const newest = messages.findLast(({ id }) => id <= this.toldTo);
    return { messages, newest, lastRead };
  }

  /** The program hears something, which may be a while after it happened. */
  follow(update: TdUpdate): void {
    if (update["@type"] === "updateNewMessage" && update.message.chat_id === this.chat.id)
      this.toldTo = update.message.id;
  }

  /** More is about to happen by itself. */
  get isBusy(): boolean {
    return this.underWay > 0;
  }

  /** One after the other, with so many milliseconds in between. */
  async talk(count: number, pause: number): Promise<void> {
    this.underWay += 1;
    for (let number = 0; number < count; number++) {
      this.say();
      await this.wait(pause);
    }
    this.underWay -= 1;
  }

  /** What was written while the line was down. */
  async tellAll(count: number, portions?: Portions): Promise<void> {
    this.underWay += 1;
    await this.world.account.catchUp(
      Array.from({ length: count }, () => () => this.say()),
      portions,
    );
    this.underWay -= 1;
  }

  /** Changes one of the last messages; `which` is from 0 up to 1. Gives its word. */
  edit(which: number): string | undefined {
    return this.change(which, (word) => plainText(this.text(word, this.words)));
  }

  /** Telegram finds out what a link leads to, and a picture stands below the text. */
  preview(which: number): string | undefined {
    return this.change(which, (word) => plainText(`${word} ${siteAddress("run")}`));
  }

  delete(which: number): string | undefined {
    const message = this.oneOfOthers(which);
    if (message) deleteFrom(this.world.account, this.chat, [message.id]);
    return message?.word;
  }

  writeElsewhere(): void {
    const { world, topic } = this;
    const content = textContent(world, plainText(`${this.nextWord()} From my phone`));
    arrive(world, this.chat, { sender_id: fromUser(world.users.me), content, topic_id: topic });
  }

  /** The user reads on their phone, as far as this message. */
  readElsewhere(which: number): string | undefined {
    const message = this.oneOfOthers(which);
    if (message) this.readTo(message.id);
    return message?.word;
  }

  private readTo(messageId: number): void {
    if (this.topicId) readTopic(this.world, this.chat, this.topicId, messageId);
    else readUpTo(this.world, this.chat, messageId);
  }

  /** How Telegram answers who asks for history. */
  answerHistory(rule: AnswerRule): void {
    Object.assign(this.world.account.host.rules, { getChatHistory: rule, getForumTopicHistory: rule });
  }

  /** How Telegram takes what the user sends. */
  answerMessages(rule: AnswerRule): void {
    Object.assign(this.world.account.host.rules, { sendMessage: rule });
  }

  private say(): void {
    const word = this.nextWord();
    const text = plainText(this.text(word, 0));
    const content = this.pick([0, 0, 0, 0, 0, 0, 0, 1], 2)
      ? make<td.messagePhoto>({
          "@type": "messagePhoto",
          photo: photoOf(this.world.files, this.pick(pictures, 3), this.words),
          caption: text,
        })
      : textContent(this.world, text);
    arrive(this.world, this.chat, { ...this.sender, content, topic_id: this.topic });
  }

  private change(which: number, write: (word: string) => td.formattedText): string | undefined {
    const one = this.oneOfOthers(which);
    const message = this.chat.messages.get(one?.id ?? 0);
    if (!one || message?.content["@type"] !== "messageText") return undefined;
    changeContent(this.world.account, this.chat, message, textContent(this.world, write(one.word)));
    return one.word;
  }

  private oneOfOthers(which: number): Known | undefined {
    const others = this.truth().messages.filter(({ isOwn }) => !isOwn);
    const last = others.slice(-recent);
    return last[Math.floor(which * last.length)];
  }

  private nextWord(): string {
    this.words += 1;
    return `m${this.words}.`;
  }

  private text(word: string, salt: number): string {
    return `${word} ${line.repeat(this.pick(lengths, salt))}`.trim();
  }

  /** The same for the same message, whatever happens meanwhile. */
  private pick<T>(from: readonly T[], salt: number): T {
    return pick(from, this.seed, this.words, salt);
  }

  private wait(milliseconds: number): Promise<void> {
    return this.world.account.host.scheduler.wait(milliseconds);
  }
}
