import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { forumTopicId } from "../../records/forumTopicId.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdError } from "../../tdlib/TdError.ts";
import type { TdUpdate } from "../../tdlib/TdUpdate.ts";
import { messagePrice } from "../model/actions/messagePrice.ts";
import { topicAddress } from "../model/topicAddress.ts";

const mostReplies = 100;
/** Several things change with one message that is sent. */
const settleMs = 150;

const changes: ReadonlySet<TdUpdate["@type"]> = new Set<TdUpdate["@type"]>([
  "updateNewMessage",
  "updateMessageSendSucceeded",
  "updateMessageSendFailed",
  "updateMessageContent",
  "updateDeleteMessages",
]);

type ThreadState = "loading" | "here" | "unavailable" | "failed";

interface Thread {
  /** Comments on a channel's post stand in the channel's group. */
  readonly chatId: number;
  readonly rootId: number;
  /** In a forum the topic is the thread. */
  readonly topicId?: number;
}

/** The answers to one message, and the way to add one. */
export class MessageThread extends ChangeNotifier {
  state: ThreadState = "loading";
  /** The oldest first. */
  replies: readonly ChatMessage[] = [];
  isSending = false;
  private thread: Thread | undefined;
  private attempt = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly td: TdAccount,
    private readonly chatId: number,
    private readonly messageId: number,
  ) {
    super();
  }

  /** Follows the thread until the returned function is called. */
  open(): () => void {
    void this.load();
    const subscription = this.td.updates.listen((update) => {
      if (this.state !== "here" || !changes.has(update["@type"]) || !this.concerns(update)) return;
      clearTimeout(this.timer);
      this.timer = setTimeout(() => void this.load(), settleMs);
    });
    return () => {
      subscription.dispose();
      clearTimeout(this.timer);
      this.attempt += 1;
    };
  }

  async load(): Promise<void> {
    const attempt = ++this.attempt;
    const settle = (state: ThreadState) => {
      if (attempt !== this.attempt) return;
      this.state = state;
      this.notifyListeners();
    };
    if (this.state !== "here") settle("loading");
    try {
      const thread = await this.find();
      if (!thread) return settle("unavailable");
      const page = await this.td.query({
        "@type": "getMessageThreadHistory",
        chat_id: this.chatId,
        message_id: this.messageId,
        from_message_id: 0,
        offset: 0,
        limit: mostReplies,
      });
      if (attempt !== this.attempt) return;
      const heads = [this.messageId, thread.rootId];
      const messages = TDParse.messages(page);
      this.replies = (thread.topicId === undefined ? messages : answersTo(this.messageId, messages))
        .filter(({ id, isService }) => !isService && !heads.includes(id))
        .sort((a, b) => a.date - b.date || a.id - b.id);
      settle("here");
    } catch {
      settle(this.replies.length > 0 ? "here" : "failed");
    }
  }

  /** True when TDLib took it; false when the user doesn't want to pay for it. Fails when Telegram refuses it. */
  async send(text: string, agreesToStars: (stars: number) => Promise<boolean>): Promise<boolean> {
    this.setSending(true);
    try {
      const thread = await this.find();
      if (!thread) throw new Error("There is nowhere to answer");
      const price = await messagePrice(this.td, thread.chatId);
      if (!(await agreesToStars(price))) return false;
      await this.post(thread, text, price);
    } finally {
      this.setSending(false);
    }
    void this.load();
    return true;
  }

  private setSending(isSending: boolean): void {
    this.isSending = isSending;
    this.notifyListeners();
  }

  private async post({ chatId, rootId, topicId }: Thread, text: string, price: number): Promise<void> {
    const options = { "@type": "messageSendOptions", paid_message_star_count: price } as const;
    const input_message_content = {
      "@type": "inputMessageText",
      text: { "@type": "formattedText", text, entities: [] },
    } as const;
    const reply = (message_id: number) =>
      this.td.query({
        "@type": "sendMessage",
        chat_id: chatId,
        ...topicAddress(topicId),
        reply_to: {
          "@type": "inputMessageReplyToMessage",
          message_id,
          checklist_task_id: 0,
          poll_option_id: "",
        },
        options,
        input_message_content,
      });
    if (topicId !== undefined) {
      // Telegram would take a thread's message there too, and put it into the general topic.
      await reply(this.messageId);
      return;
    }
    try {
      await this.td.query({
        "@type": "sendMessage",
        chat_id: chatId,
        topic_id: { "@type": "messageTopicThread", message_thread_id: rootId },
        options,
        input_message_content,
      });
    } catch (error) {
      if (!(error instanceof TdError)) throw error;
      // Only where the thread itself is: elsewhere, in a channel, the comment would be a post for everybody.
      await reply(rootId).catch((refusal) => {
        if (chatId !== this.chatId || rootId === this.messageId) throw refusal;
        return reply(this.messageId);
      });
    }
  }

  private async find(): Promise<Thread | undefined> {
    if (this.thread) return this.thread;
    const ids = { chat_id: this.chatId, message_id: this.messageId };
    const properties = await this.td.ask({ "@type": "getMessageProperties", ...ids });
    if (properties?.can_get_message_thread === false) return undefined;
    try {
      const { chat_id, message_thread_id } = await this.td.query({ "@type": "getMessageThread", ...ids });
      if (message_thread_id === 0) return undefined;
      const message = await this.td.ask({ "@type": "getMessage", ...ids });
      // A post of a channel whose comments stand in a forum: its own message has no topic.
      const topicId = chat_id === this.chatId ? forumTopicId(message?.topic_id) : undefined;
      this.thread = { chatId: chat_id, rootId: message_thread_id, topicId };
      return this.thread;
    } catch (error) {
      if (error instanceof TdError && error.code === 400) return undefined;
      throw error;
    }
  }

  private concerns(update: TdUpdate): boolean {
    const chatId =
      "message" in update && typeof update.message === "object"
        ? (update.message as { chat_id?: number }).chat_id
        : (update as { chat_id?: number }).chat_id;
    return chatId === this.thread?.chatId;
  }
}

/** The thread of a forum's message is its whole topic: what answers the message, directly or not, is told by itself. */
function answersTo(messageId: number, messages: readonly ChatMessage[]): ChatMessage[] {
  const answered = new Set([messageId]);
  return messages
    .toSorted((a, b) => a.id - b.id)
    .filter(({ id, replyToMessageId = 0 }) => answered.has(replyToMessageId) && answered.add(id));
}
