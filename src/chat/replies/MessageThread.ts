import type * as td from "../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { type Disposable, DisposableStore } from "../../base/Disposable.ts";
import { emptyList } from "../../base/emptyList.ts";
import { LatestRun } from "../../base/LatestRun.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { ExplainedError } from "../../l10n/ExplainedError.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import type { Account } from "../../models/Account.ts";
import { writingRights } from "../../people/writingRights.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import { TDParse } from "../../records/TDParse.ts";
import { keepOpen } from "../../tdlib/keepOpen.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdError } from "../../tdlib/TdError.ts";
import { handle, type TdHandlers } from "../../tdlib/TdHandlers.ts";
import type { TdUpdate } from "../../tdlib/TdUpdate.ts";
import { untilAnswered } from "../../tdlib/untilAnswered.ts";
import { messagePrice } from "../model/actions/messagePrice.ts";
import type { OutboxOwner } from "../model/outbox/ChatOutbox.ts";
import { type Delivery, deliver } from "../model/outbox/deliver.ts";
import { contents } from "../model/sending/contents.ts";

const pageSize = 30;
/** As much as TDLib gives at once. */
const largePage = 100;
/** Who left a thread open for a night wants to read what is new, and not to wait for more than this. */
const mostRenewed = 1000;

type Topic = td.messageTopicThread | td.messageTopicForum;

interface Thread {
  /** Comments on a channel's post stand in the channel's group. */
  readonly chatId: number;
  readonly rootId: number;
  readonly topic: Topic;
}

/** The answers to one message, and the way to add one. */
export class MessageThread extends ChangeNotifier {
  state: "loading" | "loaded" | "unavailable" | "failed" = "loading";
  /** Of the answers before those that are here. */
  olderState: "idle" | "loading" | "failed" | "complete" = "idle";
  /** Why answers couldn't be loaded. */
  error: unknown;
  /** Those that the user wants to see, the oldest first. */
  replies: readonly ChatMessage[] = emptyList;
  private readonly known = new Map<number, ChatMessage>();
  /** A page under way may still bring them. */
  private readonly gone = new Set<number>();
  /** What was on its way from here. */
  private readonly sent = new Set<number>();
  /** Others were missed, and aren't here yet: what is told now comes after them. */
  private isBehind = false;
  private readonly postponed: (() => void)[] = [];
  private thread: Thread | undefined;
  /** The oldest message that was loaded, also when it isn't shown. */
  private lowEnd = 0;
  private readonly loading = new LatestRun();
  private isOpen = false;
  private openChat: Disposable | undefined;

  private readonly td: TdAccount;

  constructor(
    private readonly account: OutboxOwner & Pick<Account, "people" | "topics" | "unwanted">,
    private readonly chatId: number,
    private readonly messageId: number,
  ) {
    super();
    this.td = account.td;
  }

  /** Follows the thread until the returned function is called. */
  open(): () => void {
    this.isOpen = true;
    const connections = new DisposableStore();
    connections.add(this.td.updates.listen((update) => handle(this.handlers, update)));
    connections.add(this.account.unwanted.addListener(() => this.show()));
    connections.add(
      this.account.people.changes.listen(({ id }) => id === this.answersIn && this.notifyListeners()),
    );
    this.holdChat();
    void this.load();
    return () => {
      this.isOpen = false;
      this.loading.cancel();
      this.openChat?.dispose();
      this.openChat = undefined;
      connections.dispose();
    };
  }

  /** The newest answers, down to the oldest of those that are here. */
  async load(): Promise<void> {
    const isWanted = this.loading.next();
    const sent = [...this.known.values()].filter(ChatMessage.isSent);
    const settle = (state: typeof this.state) => {
      if (!isWanted()) return;
      this.state = state;
      this.notifyListeners();
    };
    if (this.state !== "loaded") settle("loading");
    try {
      const thread = await this.find();
      if (!thread) return settle("unavailable");
      if (!isWanted()) return;
      this.holdChat();
      if (this.lowEnd > 0) await this.renew(new Set(sent.map(({ id }) => id)), isWanted);
      else await this.loadPage(isWanted);
      settle("loaded");
    } catch (error) {
      this.error = error;
      settle(this.known.size > 0 ? "loaded" : "failed");
    }
    if (isWanted()) this.catchUp();
  }

  /** The chat where the answers stand, once it is known: that of a channel's posts is another one. */
  get answersIn(): number | undefined {
    return this.thread?.chatId;
  }

  /** Why the user can't answer. */
  get hurdle(): TextKey | undefined {
    if (!this.thread) return undefined;
    const { people, topics } = this.account;
    const { chatId, topic: place } = this.thread;
    const topic =
      place["@type"] === "messageTopicForum" ? topics.of(chatId).find(place.forum_topic_id) : undefined;
    const { hurdle, permissions } = writingRights(people, chatId, { isComment: true, topic });
    return hurdle ?? (permissions?.can_send_basic_messages === false ? "composerNoTexts" : undefined);
  }

  /** Not from another device of the user's. */
  wasSentHere({ id, isSending }: ChatMessage): boolean {
    return isSending || this.sent.has(id);
  }

  /** There is nothing to show yet, not even what the user has just sent. */
  get isBlank(): boolean {
    return this.state === "loading" && !this.replies.some((reply) => this.wasSentHere(reply));
  }

  async loadOlder(): Promise<void> {
    if (this.state !== "loaded" || this.olderState === "loading" || this.olderState === "complete") return;
    this.setOlderState("loading");
    try {
      await this.loadPage(() => true);
    } catch (error) {
      this.error = error;
      this.setOlderState("failed");
    }
  }

  /**
   * Undefined when the user doesn't want to pay for it. Fails when it is refused at once. `hasLeft` is told in the very
   * step in which the chat's outbox takes it: whatever ends then, one of them has it.
   */
  async send(
    text: string,
    agreesToStars: (stars: number) => Promise<boolean>,
    hasLeft = () => {},
    answeredId?: number,
    /** They may choose another name before it leaves. */
    sendAs?: td.MessageSender,
  ): Promise<Delivery | undefined> {
    const thread = await this.find();
    if (!thread) throw new ExplainedError(AppStrings.t("messageRepliesUnavailable"));
    const price = await messagePrice(this.td, thread.chatId);
    if (!(await agreesToStars(price))) return undefined;
    const delivery = this.post(thread, text, price, answeredId, sendAs);
    hasLeft();
    return delivery;
  }

  private readonly handlers: TdHandlers<TdUpdate> = {
    updateNewMessage: ({ message }) => {
      if (!this.belongs(message)) return;
      if (message.sending_state) this.put([message]);
      else this.inTurn(() => this.put([message]));
    },
    zelkMessagesSkipped: ({ chat_id }) => {
      if (chat_id !== this.thread?.chatId) return;
      this.isBehind = true;
      void this.load();
    },
    updateMessageSendSucceeded: ({ message, old_message_id }) =>
      this.inTurn(() => this.replace(old_message_id, message)),
    updateMessageSendFailed: ({ message, old_message_id }) => this.replace(old_message_id, message),
    updateMessageContent: ({ chat_id, message_id, new_content }) => {
      if (chat_id !== this.thread?.chatId) return;
      // What is being loaded may have the older words.
      this.inTurn(() => {
        const old = this.known.get(message_id);
        if (!old) return;
        this.known.set(message_id, TDParse.applyContent(old, new_content));
        this.show();
      });
    },
    updateDeleteMessages: ({ chat_id, message_ids, from_cache }) => {
      if (chat_id === this.thread?.chatId && !from_cache) this.remove(message_ids);
    },
  };

  private inTurn(take: () => void): void {
    if (this.isBehind) this.postponed.push(take);
    else take();
  }

  private catchUp(): void {
    this.isBehind = false;
    for (const take of this.postponed.splice(0)) take();
  }

  /** TDLib tells what others write in a group that the user hasn't joined only while it is open. */
  private holdChat(): void {
    if (this.isOpen && this.thread) this.openChat ??= keepOpen(this.td, this.thread.chatId);
  }

  private replace(oldId: number, message: td.message): void {
    if (!this.belongs(message) && !this.known.has(oldId)) return;
    this.gone.add(oldId);
    this.sent.add(message.id);
    this.known.delete(oldId);
    this.put([message]);
  }

  private remove(ids: readonly number[]): void {
    for (const id of ids) {
      this.gone.add(id);
      this.known.delete(id);
    }
    this.show();
  }

  private put(messages: readonly td.message[]): void {
    this.keep(messages);
    this.show();
  }

  private keep(messages: readonly td.message[]): void {
    // Two chats may give the same id.
    const isSameChat = this.thread?.chatId === this.chatId;
    const heads = [this.thread?.rootId, isSameChat ? this.messageId : undefined];
    for (const reply of TDParse.messages({ messages }))
      if (!reply.isService && !heads.includes(reply.id) && !this.gone.has(reply.id))
        this.known.set(reply.id, reply);
  }

  private show(): void {
    const all = [...this.known.values()].sort((a, b) => a.id - b.id);
    const isForum = this.thread?.topic["@type"] === "messageTopicForum";
    const answers = isForum ? answersTo(this.headId, all) : all;
    this.replies = answers.filter((answer) => !this.account.unwanted.has(answer));
    this.notifyListeners();
  }

  /** The next answers below those that are here. */
  private async loadPage(isWanted: () => boolean): Promise<void> {
    const { lowEnd } = this;
    const page = await this.ask(lowEnd || Number.POSITIVE_INFINITY, pageSize);
    // Others may have taken the place of those that they would follow.
    if (!isWanted() || lowEnd !== this.lowEnd) return;
    if (page.length > 0) this.lowEnd = Math.min(...page.map(({ id }) => id));
    this.olderState = page.length === 0 || this.lowEnd === this.thread?.rootId ? "complete" : "idle";
    this.put(page);
  }

  /** Nobody told what became of these answers, nor of all that came after them. */
  private async renew(old: ReadonlySet<number>, isWanted: () => boolean): Promise<void> {
    const { lowEnd } = this;
    const found = new Map<number, td.message>();
    let from = Number.POSITIVE_INFINITY;
    while (from > lowEnd && found.size < mostRenewed) {
      const page = await untilAnswered(() => this.ask(from, largePage), isWanted);
      if (!isWanted()) return;
      for (const message of page) found.set(message.id, message);
      from = page.length > 0 ? Math.min(...page.map(({ id }) => id)) : 0;
    }
    for (const id of old) if (id >= from && !found.has(id)) this.known.delete(id);
    this.keep([...found.values()].filter(({ id }) => id >= lowEnd));
    if (from > lowEnd) {
      for (const id of this.known.keys()) if (id < from) this.known.delete(id);
      this.lowEnd = from;
      this.olderState = "idle";
    }
    // All at once: whoever follows the thread is led to the first of them.
    this.catchUp();
    this.show();
  }

  private async ask(below: number, limit: number): Promise<readonly td.message[]> {
    const { messages } = await this.td.query({
      "@type": "getMessageThreadHistory",
      chat_id: this.chatId,
      message_id: this.messageId,
      from_message_id: Number.isFinite(below) ? below : 0,
      offset: 0,
      limit,
    });
    return messages.filter((message) => message !== null).filter(({ id }) => id < below);
  }

  /** What a forum's answers answer. */
  private get headId(): number {
    const { chatId, rootId } = this.thread!;
    return chatId === this.chatId ? this.messageId : rootId;
  }

  private setOlderState(state: typeof this.olderState): void {
    this.olderState = state;
    this.notifyListeners();
  }

  private async post(
    { chatId, rootId, topic }: Thread,
    text: string,
    price: number,
    answeredId?: number,
    sendAs?: td.MessageSender,
  ): Promise<Delivery> {
    const send = (where: Parameters<typeof deliver>[4]) =>
      deliver(this.account, chatId, [contents.text({ text, entities: [] })], price, { ...where, sendAs });
    // Without its topic it would go to the forum's general one.
    if (topic["@type"] === "messageTopicForum")
      return send({ topicId: topic.forum_topic_id, replyTo: answeredId ?? this.headId });
    try {
      return await send({ threadId: topic.message_thread_id, replyTo: answeredId });
    } catch (error) {
      if (!(error instanceof TdError)) throw error;
      return send({ replyTo: answeredId ?? rootId }).catch((refusal) => {
        // Only where the thread itself is: elsewhere, in a channel, the comment would be a post for everybody.
        if (chatId !== this.chatId || rootId === this.messageId) throw refusal;
        return send({ replyTo: this.messageId });
      });
    }
  }

  private async find(): Promise<Thread | undefined> {
    if (this.thread) return this.thread;
    const ids = { chat_id: this.chatId, message_id: this.messageId };
    const properties = await this.td.ask({ "@type": "getMessageProperties", ...ids });
    if (properties?.can_get_message_thread === false) return undefined;
    try {
      const found = await this.td.query({ "@type": "getMessageThread", ...ids });
      const { chat_id: chatId, message_thread_id: rootId } = found;
      if (rootId === 0) return undefined;
      const topic = found.messages?.find((message) => message?.topic_id)?.topic_id;
      const isForum = topic?.["@type"] === "messageTopicForum";
      this.thread = {
        chatId,
        rootId,
        topic: isForum ? topic : { "@type": "messageTopicThread", message_thread_id: rootId },
      };
      return this.thread;
    } catch (error) {
      if (error instanceof TdError && error.code === 400) return undefined;
      throw error;
    }
  }

  private belongs({ chat_id, id, topic_id, reply_to, scheduling_state }: td.message): boolean {
    const { thread } = this;
    if (!thread || chat_id !== thread.chatId || scheduling_state) return false;
    if (this.known.has(id)) return true;
    const { topic } = thread;
    if (topic["@type"] === "messageTopicForum")
      return topic_id?.["@type"] === topic["@type"] && topic_id.forum_topic_id === topic.forum_topic_id;
    if (topic_id?.["@type"] === topic["@type"]) return topic_id.message_thread_id === topic.message_thread_id;
    const answered = reply_to?.["@type"] === "messageReplyToMessage" ? reply_to.message_id : 0;
    return answered === thread.rootId || this.known.has(answered);
  }
}

/** The thread of a forum's message is its whole topic: what answers the message, directly or not, is told by itself. */
function answersTo(headId: number, messages: readonly ChatMessage[]): ChatMessage[] {
  const answered = new Set([headId]);
  return messages.filter(
    ({ id, replyToMessageId = 0 }) => answered.has(replyToMessageId) && answered.add(id),
  );
}
