import type * as td from "../../protocol/generated/td.ts";
import { contentOf } from "../content/contentOf.ts";
import { chance } from "../core/random.ts";
import { messageIdOf } from "../state/Chat.ts";
import type { Files } from "../state/Files.ts";
import type { LazyMessages } from "../state/MessageStore.ts";
import { fromUser, interaction, message, reactions, replyTo } from "../world/message.ts";
import { Conversation, type Talk } from "./Talk.ts";

export interface TalkHistoryOptions {
  readonly chatId: number;
  readonly talk: Talk;
  /** Who speaks. In private chats the account's user is one of two. */
  readonly speakers: readonly number[];
  readonly me: number;
  readonly count: number;
  /** When the last message was written. */
  readonly end: number;
  readonly perDay: number;
  /** Private chats share their numbers with all others of an account, so that there are gaps. */
  readonly idStep?: number;
}

const day = 86_400;
const wakingHours = 15 * 3600;
const pause = 40;

/** A long past out of a conversation: any message is made on its own, in the same way each time. */
export class TalkHistory implements LazyMessages {
  readonly count: number;
  private readonly conversation: Conversation;
  private readonly step: number;
  private readonly perDay: number;

  constructor(
    private readonly files: Files,
    private readonly options: TalkHistoryOptions,
  ) {
    this.count = options.count;
    this.step = options.idStep ?? 1;
    this.perDay = Math.min(options.perDay, wakingHours / (pause * 2));
    this.conversation = new Conversation(options.talk, this.seed);
  }

  private get seed(): number {
    return Math.abs(this.options.chatId) % 2 ** 31;
  }

  idAt(index: number): number {
    return messageIdOf((index + 1) * this.step);
  }

  countBelow(id: number): number {
    const below = Math.ceil((id / messageIdOf(1)) / this.step) - 1;
    return Math.max(0, Math.min(this.count, below));
  }

  private spread(index: number): number {
    const back = Math.max(0, this.count - 1 - index);
    const [days, place] = [Math.floor(back / this.perDay), back % this.perDay];
    return this.options.end - days * day - Math.round((place / this.perDay) * wakingHours);
  }

  at(index: number): td.message {
    const { chatId, speakers, me } = this.options;
    const spoken = this.conversation.at(index);
    const { line, place, exchange } = spoken;
    const first = Math.floor(chance(this.seed, exchange, 7) * speakers.length);
    const sender = speakers[(first + line.speaker) % speakers.length] as number;
    const others = speakers.filter((id) => id !== sender && id !== me);
    const isOutgoing = sender === me;
    const isLast = index === this.count - 1;
    const date = isLast ? this.options.end : Math.min(this.options.end, this.spread(index - place) + place * pause);
    const id = this.idAt(index);
    return message({
      id,
      chat_id: chatId,
      sender_id: fromUser(sender),
      date,
      is_outgoing: isOutgoing,
      edit_date: chance(this.seed, index, 11) > 0.97 && !line.media ? date + 95 : 0,
      reply_to: line.answers === undefined ? undefined : replyTo(chatId, this.idAt(index - place + line.answers)),
      interaction_info: line.reactions && interaction({ reactions: reactions(line.reactions, [], others) }),
      media_album_id: line.media?.[0] === "album" ? String(BigInt(this.seed) * 1_000_003n + BigInt(exchange)) : "0",
      content: contentOf(this.files, spoken.text, line.media, this.seed + exchange),
    });
  }
}

