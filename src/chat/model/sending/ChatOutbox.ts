import type { Message, MessageContent, messages } from "../../../../protocol/generated/td.ts";
import { Broadcast } from "../../../base/Broadcast.ts";
import type { Disposable } from "../../../base/Disposable.ts";
import { reportError } from "../../../base/reportError.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { Account } from "../../../models/Account.ts";
import { deleteTemporary } from "../../../platform/deleteTemporary.ts";
import { forumTopicId } from "../../../records/forumTopicId.ts";
import { perAccount } from "../../../tdlib/perAccount.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { handle, type TdHandlers } from "../../../tdlib/TdHandlers.ts";
import { TdLostError } from "../../../tdlib/TdLostError.ts";
import type { TdUpdate } from "../../../tdlib/TdUpdate.ts";
import type { PrepareLocalMedia } from "../ChatModelServices.ts";
import { topicAddress } from "../topicAddress.ts";
import { ChatMemory } from "./ChatMemory.ts";
import { checkForwarded } from "./checkForwarded.ts";
import { isCopy, isSameContent } from "./isSameContent.ts";
import { localPaths } from "./localContent.ts";
import { findCaptionEntities, groupsOf, isReady, makeReady, pickedPaths } from "./mediaParts.ts";
import type { OutboxEntry, OutboxPart } from "./OutboxEntry.ts";
import { SendQueue } from "./SendQueue.ts";

/** The account, as far as its outboxes need it. */
export type OutboxOwner = Pick<Account, "prepareLocalMedia" | "td">;

interface Stored {
  readonly entries: readonly OutboxEntry[];
  /** What arrived while something sent before it hadn't: it can't be taken for that. */
  readonly arrived: readonly number[];
}

/** What was asked for under one sending id. */
interface Asked {
  readonly parts: readonly OutboxPart[];
  readonly named: Map<number, OutboxPart>;
}

/** Told when TDLib refuses an entry at once. True when somebody else keeps what it holds. */
export type TakeRefused = (error: unknown, entry: OutboxEntry) => boolean;

interface Waiting {
  readonly resolve: (isTaken: boolean) => void;
  readonly takeRefused: TakeRefused;
}

export const outboxMemory = new ChatMemory<Stored>("outbox");

const page = 100;
let lastSendingId = 0;

/**
 * Everything that the user finished in a chat and Telegram doesn't have yet, in its order. It is stored from the moment
 * of the tap, and goes out whether the chat is open or not; after a reload or crash, the next run goes on.
 */
export class ChatOutbox {
  static readonly of = perAccount(
    ({ td, prepareLocalMedia }: OutboxOwner, chatId: number) => new ChatOutbox(td, chatId, prepareLocalMedia),
  );

  readonly changes = new Broadcast<void>();
  /** TDLib's answers have messages that its updates may not have told yet. */
  readonly answers = new Broadcast<Message>();
  private list: OutboxEntry[];
  private arrived: readonly number[];
  private readonly asked = new Map<number, Asked>();
  private readonly waiting = new WeakMap<OutboxEntry, Waiting>();
  private readonly queue: SendQueue;
  /** The chat's newest message; undefined while unknown. */
  private newest: number | undefined;
  private news: Disposable | undefined;
  /** What an earlier run left, until this one goes on with it. */
  private left: readonly OutboxEntry[];

  private constructor(
    private readonly td: TdAccount,
    private readonly chatId: number,
    private readonly prepare: PrepareLocalMedia | undefined,
  ) {
    this.queue = SendQueue.of(td, chatId);
    const { entries = [], arrived = [] } = outboxMemory.get(td, chatId) ?? {};
    this.list = [...entries];
    this.left = entries;
    this.arrived = arrived;
    this.follow();
  }

  get entries(): readonly OutboxEntry[] {
    return this.list;
  }

  /**
   * Resolves when TDLib has answered: false when it refused. `newest` is the chat's newest message, if that is known.
   */
  add(entry: OutboxEntry, newest?: number, takeRefused: TakeRefused = () => false): Promise<boolean> {
    this.list.push(entry);
    this.note(newest);
    this.follow();
    const answer = this.send(entry, takeRefused);
    // Otherwise it was stored when TDLib was asked.
    if (entry.state === "waiting") this.save();
    this.changes.add();
    return answer;
  }

  /** Takes in something that was refused before, or waits for an answer: `retry` sends it. */
  keep(entry: OutboxEntry): void {
    this.list.push(entry);
    this.save();
    this.changes.add();
  }

  retry(entry: OutboxEntry, stars: number, takeRefused?: TakeRefused): Promise<boolean> {
    entry.stars = stars;
    entry.state = "waiting";
    entry.reason = undefined;
    if (entry.sendDate !== undefined && isPast(entry.sendDate)) entry.sendDate = undefined;
    const answer = this.send(entry, takeRefused);
    this.save();
    this.changes.add();
    return answer;
  }

  takeBack(part: OutboxPart): void {
    const entry = this.list.find(({ parts }) => parts.includes(part));
    if (!entry) return;
    if (entry.state === "asked") part.isTakenBack = true;
    else {
      this.leave(entry, part);
      this.deleteFiles([...localPaths(part.content), ...pickedPaths(part)]);
    }
    this.save();
    this.changes.add();
  }

  /** The part that became this message. Whoever asks gets the same answer. */
  partOf({ id, sending_state }: Message): OutboxPart | undefined {
    const sendingId = sending_state?.["@type"] === "messageSendingStatePending" && sending_state.sending_id;
    const asked = sendingId ? this.asked.get(sendingId) : undefined;
    if (!asked) return undefined;
    const known = asked.named.get(id);
    if (known) return known;
    // Those of an album come in their order.
    const part = asked.parts[asked.named.size];
    if (!part) return undefined;
    asked.named.set(id, part);
    part.id = id;
    if (part.isTakenBack) this.deleteMessage(id);
    return part;
  }

  /** Goes on with what an earlier run left. The account must be signed in. */
  resume(): void {
    const left = this.left.filter(({ state }) => state !== "refused");
    this.left = [];
    if (left.length === 0) return;
    void this.queue.run(() => this.findSent(left));
    for (const entry of left) void this.send(entry);
  }

  private send(entry: OutboxEntry, takeRefused: TakeRefused = () => false): Promise<boolean> {
    const answer = new Promise<boolean>((resolve) => this.waiting.set(entry, { resolve, takeRefused }));
    void this.queue.run(() => this.deliver(entry)).catch(reportError);
    return answer;
  }

  /** Stops the queue only when something has to be made ready or asked first. */
  private deliver(entry: OutboxEntry): void | Promise<void> {
    if (entry.state !== "waiting" || !this.list.includes(entry)) {
      this.waiting.get(entry)?.resolve(entry.state === "asked");
      return;
    }
    if (entry.isCaptionPlain || this.newest === undefined || !entry.parts.every(isReady))
      return this.makeReady(entry);
    this.ask(entry);
  }

  private async makeReady(entry: OutboxEntry): Promise<void> {
    const spare: string[] = [];
    const parts = [...entry.parts];
    try {
      // One at a time: large pictures take much memory while they are made smaller.
      for (const part of parts) {
        const picked = pickedPaths(part);
        await makeReady(part, entry, this.prepare);
        const used = localPaths(part.content);
        spare.push(...picked.filter((path) => !used.includes(path)));
      }
      if (entry.isCaptionPlain) {
        for (const part of parts) await findCaptionEntities(part, this.td);
        entry.isCaptionPlain = undefined;
      }
      if (this.newest === undefined) {
        const chat = await this.td.query({ "@type": "getChat", chat_id: this.chatId });
        this.note(chat.last_message?.id ?? 0);
      }
      if (this.list.includes(entry)) for (const one of this.split(entry)) this.ask(one);
      else this.waiting.get(entry)?.resolve(false);
    } catch (error) {
      if (await this.isLost()) this.waiting.get(entry)?.resolve(true);
      else if (this.list.includes(entry)) this.refuse(entry, error);
    }
    for (const part of parts) if (!entry.parts.includes(part)) spare.push(...localPaths(part.content));
    // Copies of private pictures that nobody will send.
    this.deleteFiles(spare);
  }

  /** When the host dies, files may fail before TDLib does. */
  private isLost(): Promise<boolean> {
    return this.td.query({ "@type": "getChat", chat_id: this.chatId }).then(
      () => false,
      (error) => error instanceof TdLostError,
    );
  }

  /** A file may have turned out to be of a kind that goes into no album with the others. */
  private split(entry: OutboxEntry): readonly OutboxEntry[] {
    if (entry.forwarded) return [entry];
    const [first = entry.parts, ...rest] = groupsOf(entry.parts, ({ content }) => content["@type"]);
    if (rest.length === 0) return [entry];
    entry.parts = [...first];
    const others = rest.map((parts) => ({ ...entry, parts: [...parts], replyTo: undefined }));
    this.list.splice(this.list.indexOf(entry) + 1, 0, ...others);
    return [entry, ...others];
  }

  private ask(entry: OutboxEntry): void {
    entry.state = "asked";
    entry.after = this.newest;
    this.save();
    lastSendingId += 1;
    const sendingId = lastSendingId;
    this.asked.set(sendingId, { parts: [...entry.parts], named: new Map() });
    this.request(entry, sendingId)
      .then((answer) => {
        for (const message of answer["@type"] === "message" ? [answer] : answer.messages)
          if (message) {
            this.partOf(message);
            this.answers.add(message);
          }
        this.asked.delete(sendingId);
        if (entry.forwarded && answer["@type"] === "messages") checkForwarded(answer);
        this.waiting.get(entry)?.resolve(true);
      })
      .catch((error) => {
        this.asked.delete(sendingId);
        // Nobody knows whether it was in time: the next run finds out.
        if (error instanceof TdLostError) this.waiting.get(entry)?.resolve(true);
        else this.refuse(entry, error);
      });
  }

  private request(
    { parts, topicId, threadId, replyTo, storyId, stars, sendDate, isSilent, forwarded }: OutboxEntry,
    sending_id: number,
  ): Promise<Message | messages> {
    const scheduling_state = { "@type": "messageSchedulingStateSendAtDate", send_date: sendDate } as const;
    const { chatId: chat_id } = this;
    const thread = { "@type": "messageTopicThread", message_thread_id: threadId } as const;
    const story = {
      "@type": "inputMessageReplyToStory",
      story_poster_chat_id: chat_id,
      story_id: storyId,
    } as const;
    const address = {
      chat_id,
      ...topicAddress(topicId),
      ...(threadId && { topic_id: thread }),
      ...(replyTo && { reply_to: { "@type": "inputMessageReplyToMessage", message_id: replyTo } as const }),
      ...(storyId && { reply_to: story }),
      options: {
        "@type": "messageSendOptions",
        sending_id,
        ...(isSilent && { disable_notification: true }),
        // Telegram wants the price of all messages that a request sends.
        ...(stars > 0 && { paid_message_star_count: stars * parts.length }),
        ...(sendDate !== undefined && { scheduling_state }),
      } as const,
    };
    if (forwarded) {
      const message_ids = parts.flatMap(({ content }) =>
        "message_id" in content ? [content.message_id!] : [],
      );
      return this.td.query({
        "@type": "forwardMessages",
        ...address,
        from_chat_id: forwarded.fromChatId,
        message_ids,
        send_copy: forwarded.sendCopy,
        remove_caption: forwarded.removeCaption,
      });
    }
    const contents = parts.map(({ content }) => content);
    return contents.length === 1
      ? this.td.query({ "@type": "sendMessage", ...address, input_message_content: contents[0]! })
      : this.td.query({ "@type": "sendMessageAlbum", ...address, input_message_contents: contents });
  }

  private refuse(entry: OutboxEntry, error: unknown): void {
    const waiting = this.waiting.get(entry);
    // Of several messages, TDLib may have taken some.
    entry.parts = entry.parts.filter(({ id, isTakenBack }) => id === undefined && !isTakenBack);
    entry.state = "refused";
    entry.reason = error instanceof Error ? error.message : String(error);
    if (entry.parts.length === 0 || waiting?.takeRefused(error, entry))
      this.list = this.list.filter((other) => other !== entry);
    this.save();
    this.changes.add();
    waiting?.resolve(false);
  }

  /** Its message has arrived, has failed in TDLib's own hands, or is deleted. */
  private finish(messageId: number, finalId: number): OutboxPart | undefined {
    for (const entry of this.list) {
      const part = entry.parts.find(({ id }) => id === messageId);
      if (!part) continue;
      this.leave(entry, part);
      const isMoreUnderWay = this.list.some(({ state }) => state === "asked");
      this.arrived = isMoreUnderWay ? [...this.arrived, finalId] : [];
      this.save();
      return part;
    }
    return undefined;
  }

  private leave(entry: OutboxEntry, part: OutboxPart): void {
    entry.parts = entry.parts.filter((other) => other !== part);
    if (entry.parts.length === 0) this.list = this.list.filter((other) => other !== entry);
  }

  /** TDLib can't say what it was asked by an earlier run: its messages are compared with what was sent. */
  private async findSent(left: readonly OutboxEntry[]): Promise<void> {
    const asked = left.filter(({ state }) => state === "asked");
    try {
      const free = asked.length > 0 ? await this.ownMessages(asked) : [];
      for (const entry of asked) {
        for (const part of [...entry.parts]) {
          const source = await this.sourceOf(part);
          const message =
            free.find(({ id }) => id === part.id) ?? free.find((other) => isFrom(other, entry, part, source));
          part.id = undefined;
          if (message) free.splice(free.indexOf(message), 1);
          if (message && part.isTakenBack) this.deleteMessage(message.id);
          if (message || part.isTakenBack) this.leave(entry, part);
        }
        entry.state = "waiting";
      }
      this.arrived = [];
      for (const entry of left)
        if (this.list.includes(entry) && entry.sendDate !== undefined && isPast(entry.sendDate))
          this.refuse(entry, AppStrings.t("failedUnexpectedly"));
    } catch (error) {
      if (error instanceof TdLostError) return;
      for (const entry of asked) {
        for (const part of entry.parts) part.id = undefined;
        this.refuse(entry, error);
      }
    }
    this.save();
    this.changes.add();
  }

  /** What a forwarded message says, by which its copy is known. */
  private async sourceOf({ content }: OutboxPart): Promise<MessageContent | undefined> {
    if (content["@type"] !== "inputMessageForwarded") return undefined;
    const { from_chat_id: chat_id, message_id } = content;
    return (await this.td.ask({ "@type": "getMessage", chat_id, message_id }))?.content;
  }

  /** The user's messages that may be among those asked for, the oldest first. */
  private async ownMessages(asked: readonly OutboxEntry[]): Promise<Message[]> {
    const { td, chatId: chat_id } = this;
    const found: Message[] = [];
    await td.query({ "@type": "getChat", chat_id });
    if (asked.some(({ sendDate }) => sendDate === undefined)) {
      const after = Math.min(...asked.map((entry) => entry.after ?? 0));
      const rest = { offset: 0, limit: page, only_local: true };
      for (let from_message_id = 0; ; ) {
        const answer = await td.query({ "@type": "getChatHistory", chat_id, from_message_id, ...rest });
        const newer = answer.messages.filter(isThere).filter(({ id }) => id > after);
        found.push(...newer.filter(({ id }) => id !== from_message_id));
        const last = newer.at(-1)?.id ?? 0;
        if (newer.length < answer.messages.length || last === 0 || last === from_message_id) break;
        from_message_id = last;
      }
    }
    if (asked.some(({ sendDate }) => sendDate !== undefined))
      found.push(
        ...(await td.query({ "@type": "getChatScheduledMessages", chat_id })).messages.filter(isThere),
      );
    return found
      .filter(({ id, is_outgoing }) => is_outgoing && !this.arrived.includes(id))
      .sort((a, b) => a.id - b.id);
  }

  private readonly handlers: TdHandlers<TdUpdate> = {
    updateNewMessage: ({ message }) => {
      if (message.chat_id !== this.chatId) return;
      this.partOf(message);
      if (!message.scheduling_state) this.note(message.id);
    },
    updateMessageSendSucceeded: ({ message, old_message_id }) => {
      if (message.chat_id !== this.chatId) return;
      if (!message.scheduling_state) this.note(message.id);
      for (const entry of this.list) if (entry.replyTo === old_message_id) entry.replyTo = message.id;
      if (this.finish(old_message_id, message.id)?.isTakenBack) this.deleteMessage(message.id);
    },
    updateMessageSendFailed: ({ message, old_message_id }) => {
      if (message.chat_id === this.chatId) this.finish(old_message_id, message.id);
    },
    updateDeleteMessages: ({ chat_id, message_ids, from_cache }) => {
      if (chat_id === this.chatId && !from_cache) for (const id of message_ids) this.finish(id, id);
    },
  };

  /** Hears TDLib only while there is something to hear of. */
  private follow(): void {
    if (this.list.length === 0) {
      this.news?.dispose();
      this.news = undefined;
      this.newest = undefined;
    } else this.news ??= this.td.updates.listen((update) => handle(this.handlers, update));
  }

  private note(newest: number | undefined): void {
    if (newest !== undefined) this.newest = Math.max(this.newest ?? 0, newest);
  }

  private save(): void {
    const { list: entries, arrived } = this;
    outboxMemory.set(this.td, this.chatId, entries.length > 0 ? { entries, arrived } : undefined);
    this.follow();
  }

  private deleteMessage(id: number): void {
    const { chatId: chat_id } = this;
    void this.td.ask({ "@type": "deleteMessages", chat_id, message_ids: [id], revoke: true });
  }

  /** Unless something else that waits needs them. */
  private deleteFiles(paths: readonly string[]): void {
    const used = this.list.flatMap(({ parts }) =>
      parts.flatMap((part) => [...localPaths(part.content), ...pickedPaths(part)]),
    );
    for (const path of new Set(paths))
      if (!used.includes(path)) void deleteTemporary(path).catch(reportError);
  }
}

const isThere = (message: Message | null): message is Message => message !== null;

function isPast(date: number): boolean {
  return date * 1000 <= Date.now();
}

function isFrom(
  message: Message,
  { topicId, after = 0, sendDate }: OutboxEntry,
  part: OutboxPart,
  source: MessageContent | undefined,
): boolean {
  const { id, topic_id, scheduling_state, content } = message;
  const isScheduled = scheduling_state !== undefined;
  return (
    isScheduled === (sendDate !== undefined) &&
    (isScheduled || id > after) &&
    (topicId === undefined || forumTopicId(topic_id) === topicId) &&
    (source ? isCopy(source, content) : isSameContent(part.content, content))
  );
}
