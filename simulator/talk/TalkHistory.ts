import type * as td from "../../protocol/generated/td.ts";
import { contentOf } from "../content/contentOf.ts";
import { chance } from "../core/random.ts";
import { messageIdOf } from "../state/Chat.ts";
import type { LazyMessages } from "../state/MessageStore.ts";
import type { World } from "../state/World.ts";
import { fromChat, fromUser, interaction, message, reactions, replyTo } from "../world/message.ts";
import { Conversation, type Line, type Talk } from "./Talk.ts";

interface TalkHistoryOptions {
  readonly chatId: number;
  readonly talk: Talk;
  /** Who speaks. In private chats the account's user is one of two. */
  readonly speakers: readonly number[];
  readonly count: number;
  /** When the last message was written. */
  readonly end: number;
  readonly perDay: number;
  /** Private chats share their numbers with all others of an account, so that there are gaps. */
  readonly idStep?: number;
  /** How many of the newest messages are unread, and therefore somebody else's. */
  readonly unread?: number;
  /** Posts of a channel, seen by so many. */
  readonly views?: number;
  /** In a forum: the topics among which the exchanges are spread. */
  readonly topics?: readonly number[];
}

const day = 86_400;
const wakingHours = 15 * 3600;
const pause = 40;

/** A long past out of a conversation: any message is made on its own, in the same way each time. */
export class TalkHistory implements LazyMessages {
  readonly count: number;
  private readonly conversation: Conversation;
  /** All parts of an album are sent at once. */
  private readonly lastExchange: number;
  private readonly step: number;
  private readonly perDay: number;

  constructor(
    private readonly world: World,
    private readonly options: TalkHistoryOptions,
  ) {
    this.count = options.count;
    this.step = options.idStep ?? 1;
    this.perDay = Math.min(options.perDay, wakingHours / (pause * 2));
    this.conversation = new Conversation(options.talk, this.seed);
    this.lastExchange = this.count > 0 ? this.conversation.at(this.count - 1).exchange : 0;
  }

  private get seed(): number {
    return Math.abs(this.options.chatId) % 2 ** 31;
  }

  idAt(index: number): number {
    return messageIdOf((index + 1) * this.step);
  }

  countBelow(id: number): number {
    const below = Math.ceil(id / messageIdOf(1) / this.step) - 1;
    return Math.max(0, Math.min(this.count, below));
  }

  private spread(index: number): number {
    const back = Math.max(0, this.count - 1 - index);
    const [days, position] = [Math.floor(back / this.perDay), back % this.perDay];
    return this.options.end - days * day - Math.round((position / this.perDay) * wakingHours);
  }

  at(index: number): td.message {
    const { chatId, speakers, views, topics } = this.options;
    const { me } = this.world.users;
    const spoken = this.conversation.at(index);
    const { line, position, exchange } = spoken;
    const first = Math.floor(chance(this.seed, exchange, 7) * speakers.length);
    const isUnread = index >= this.count - (this.options.unread ?? 0);
    const turn = (first + line.speaker) % speakers.length;
    const sender = speakers[
      isUnread && speakers[turn] === me ? (turn + 1) % speakers.length : turn
    ] as number;
    const others = speakers.filter((id) => id !== sender && id !== me);
    const isOutgoing = sender === me;
    const isAlbum = line.media?.[0] === "album";
    const isLast = index === this.count - 1 || (isAlbum && exchange === this.lastExchange);
    const sinceFirst = isAlbum ? 0 : position * pause;
    const date = isLast
      ? this.options.end
      : Math.min(this.options.end, this.spread(index - position) + sinceFirst);
    const id = this.idAt(index);
    return message({
      id,
      chat_id: chatId,
      sender_id: views === undefined ? fromUser(sender) : fromChat(chatId),
      date,
      is_outgoing: isOutgoing,
      edit_date: chance(this.seed, index, 11) > 0.97 && !line.media ? date + 95 : 0,
      is_channel_post: views !== undefined,
      topic_id: topics && {
        "@type": "messageTopicForum",
        forum_topic_id: topics[Math.floor(chance(this.seed, exchange, 5) * topics.length)] as number,
      },
      reply_to:
        line.answers === undefined ? undefined : replyTo(chatId, this.idAt(index - position + line.answers)),
      interaction_info: this.interactionOf(index, line.reactions, others),
      media_album_id: isAlbum ? String(BigInt(this.seed) * 1_000_003n + BigInt(exchange)) : "0",
      content: contentOf(this.world, spoken.text, line.media, this.seed + exchange),
    });
  }

  private interactionOf(index: number, list: Line["reactions"], others: readonly number[]) {
    const { views } = this.options;
    if (views === undefined) return list && interaction({ reactions: reactions(list, [], others) });
    const share = Math.min(1, (this.count - index) / 6) * (0.7 + chance(this.seed, index, 21) * 0.5);
    return interaction({
      view_count: Math.round(views * share) + 3,
      forward_count: Math.round(views * share * 0.004),
      reactions: list && reactions(list),
    });
  }
}
