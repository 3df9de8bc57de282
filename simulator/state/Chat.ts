import type * as td from "../../protocol/generated/td.ts";
import type { Crowd } from "./Crowd.ts";
import { KnownRanges } from "./KnownRanges.ts";
import type { MessageStore } from "./MessageStore.ts";

export const serverId = (messageId: number) => Math.floor(messageId / 2 ** 20);
export const messageIdOf = (server: number) => server * 2 ** 20;
export const isServerId = (messageId: number) => messageId % 2 ** 20 === 0;
/** TDLib gives no others: 1 and 2 in the last three bits are for what Telegram doesn't have. */
export const isPossibleId = (messageId: number) =>
  isServerId(messageId) || [1, 2, 4, 5, 6].includes(messageId % 8);

/** Ids of what is to be sent later begin with its date: they are higher than all others. */
const scheduledIdOf = (date: number, number: number) => (date - 2 ** 30) * 2 ** 21 + number * 8 + 4;
/** Of what waits for somebody to be online. */
const noDate = 2 ** 31 - 2;

export const supergroupChatId = (id: number) => -1_000_000_000_000 - id;
export const secretChatId = (id: number) => -2_000_000_000_000 + id;

/** Whom a chat has besides the account's own user. */
export interface Members {
  readonly count: number;
  /** The known members; a channel shows only some of its subscribers. */
  readonly list: readonly td.chatMember[];
}

const isPending = ({ sending_state }: td.message) =>
  sending_state?.["@type"] === "messageSendingStatePending";

/** Everything the simulator knows of one chat. */
export class Chat {
  readonly known = new KnownRanges();
  /** Asked for the newest messages, the library first gives only those from this one on. */
  atHand = 0;
  readonly scheduled = new Map<number, td.message>();
  readonly topics = new Map<number, td.forumTopic>();
  /** The topics that the program asked for. */
  readonly toldTopics = new Set<number>();
  members: Members = { count: 0, list: [] };
  /** Whom the count holds beyond the known members. */
  crowd: Crowd | null = null;
  /** What was done while the program runs, the newest first. */
  readonly events: td.chatEvent[] = [];
  description = "";
  /** The sample on its photo. */
  picture?: string;
  /** Seconds between two messages of one member. */
  slowMode = 0;
  /** When the user may write there again, in seconds since 1970; an album counts as one message. */
  ownTurn = { next: 0, album: "0" };
  linkedChatId = 0;
  /** For a channel's post the message of the linked group below which its comments stand. */
  readonly threads = new Map<number, number>();
  /** Messages with an unread mention, the oldest first. */
  unreadMentions: number[] = [];
  /** The oldest first. */
  pinnedMessages: number[] = [];
  /** Where it stood when the user cleared its history. It stays there until something is written. */
  emptiedPlace = 0n;
  /** How often the program opened it and didn't close it again. */
  timesOpen = 0;
  /** The error with which Telegram turns down whatever is sent here. */
  refusesMessages = "";
  /** What a bot answers to a message of the user. */
  answer: ((message: td.message) => Pick<td.message, "content" | "reply_markup">) | null = null;
  /** What somebody in the chat says next, when the account is lively. */
  goesOn: (() => td.message) | null = null;
  /** The next post of a channel, or all parts of an album, when the account is lively. */
  publishes: (() => td.message[]) | null = null;
  /** What became of the ids under which messages waited in this run. */
  readonly laterIds = new Map<number, number>();
  /** Taken back while Telegram got it. The library deletes it there once it has heard of that, unless it ends before. */
  withdrawn: td.message | undefined;
  /** Messages that still wait to be sent, though Telegram has them: the library doesn't know. */
  takenUnheard = new Set<number>();
  private temporary = 0;
  private lastScheduled = 0;
  private sending: Promise<void> = Promise.resolve();

  constructor(
    /** Last message and positions are worked out, not kept here. */
    public record: td.chat,
    readonly messages: MessageStore,
    /** Which of the two top lists holds the chat; null while the account isn't a member. */
    public home: "main" | "archive" | null = "main",
    /** Places among the pinned chats by list, the highest first. */
    readonly pinned = new Map<string, number>(),
  ) {}

  get id(): number {
    return this.record.id;
  }

  get isOpen(): boolean {
    return this.timesOpen > 0;
  }

  get isUnread(): boolean {
    return this.record.unread_count > 0 || this.record.is_marked_as_unread;
  }

  /** The newest `count` messages are in the local database. */
  keepLocal(count: number): void {
    let oldest = this.messages.newest?.id ?? 0;
    let left = count;
    for (const id of this.messages.idsBelow(Number.MAX_SAFE_INTEGER)) {
      if (left-- <= 0) break;
      oldest = id;
    }
    const whole = left > 0;
    this.known.add(whole ? 0 : oldest, Number.POSITIVE_INFINITY);
    this.atHand = this.messages.newest?.id ?? 0;
  }

  /** Messages of a chat arrive in the order in which they were sent. */
  sendNext(send: () => Promise<void>): Promise<void> {
    this.sending = this.sending.then(send);
    return this.sending;
  }

  nextServerMessageId(): number {
    return messageIdOf(serverId(this.messages.topId) + 1);
  }

  /** Ids of messages that wait to be sent lie between those of the server. */
  nextTemporaryId(): number {
    this.temporary += 1;
    const id = messageIdOf(serverId(this.messages.topId)) + this.temporary * 8 + 1;
    // An earlier start may have left messages there, also refused ones, which stand one behind.
    const isTaken = [id, id + 1].some((one) => this.messages.get(one) || this.scheduled.has(one));
    return isTaken ? this.nextTemporaryId() : id;
  }

  nextScheduledId(state: td.MessageSchedulingState): number {
    this.lastScheduled += 1;
    const date = state["@type"] === "messageSchedulingStateSendAtDate" ? state.send_date : noDate;
    const id = scheduledIdOf(date, this.lastScheduled);
    // An earlier start may have left messages there.
    return this.scheduled.has(id) || this.scheduled.has(id + 1) ? this.nextScheduledId(state) : id;
  }

  /** For a message that Telegram doesn't have yet. */
  nextPendingId(state: td.MessageSchedulingState | undefined): number {
    return state ? this.nextScheduledId(state) + 1 : this.nextTemporaryId();
  }

  /** The library's next run. Gives what it has to send yet, under new ids, and what was sent though it was taken back. */
  beginAnew(): td.message[] {
    this.temporary = 0;
    this.sending = Promise.resolve();
    this.timesOpen = 0;
    this.toldTopics.clear();
    this.laterIds.clear();
    const forLater = [...this.scheduled.values()];
    const pending = [...this.messages.written, ...forLater].filter(isPending);
    for (const { id } of pending) if (!this.scheduled.delete(id)) this.messages.remove(id);
    const arrived = this.takeWithdrawn();
    this.atHand = this.messages.newest?.id ?? 0;
    // New ones stand behind what was refused.
    this.temporary = Math.max(0, Math.ceil((this.atHand - messageIdOf(serverId(this.messages.topId))) / 8));
    const { takenUnheard } = this;
    this.takenUnheard = new Set();
    const renamed = pending.map((old) => {
      const id = this.nextPendingId(old.scheduling_state);
      if (takenUnheard.has(old.id)) this.takenUnheard.add(id);
      return { ...old, id };
    });
    for (const message of renamed) this.keep(message);
    return [...arrived, ...renamed, ...forLater.filter((message) => !isPending(message))];
  }

  /** The user takes back what may be on its way. Messages leave one after the other. */
  withdraw(ids: readonly number[]): void {
    const first = this.messages.written.find(isPending);
    if (first && ids.includes(first.id)) this.withdrawn = first;
  }

  /** Telegram has it. */
  private takeWithdrawn(): td.message[] {
    if (!this.withdrawn) return [];
    const { sending_state: _, ...message } = this.withdrawn;
    this.withdrawn = undefined;
    const arrived = { ...message, id: this.nextServerMessageId() };
    this.messages.put(arrived);
    return [arrived];
  }

  /** Takes a message in among the others, or among those for later. */
  keep(message: td.message): void {
    if (message.scheduling_state) this.scheduled.set(message.id, message);
    else this.messages.put(message);
  }
}
