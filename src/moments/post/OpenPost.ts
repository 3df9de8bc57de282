import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { Disposable } from "../../base/Disposable.ts";
import { LatestRun } from "../../base/LatestRun.ts";
import type { ReadReceiptPolicy } from "../../chat/model/ChatModelServices.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { messageChanges } from "../../records/messageChanges.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdError } from "../../tdlib/TdError.ts";
import { handle, type TdHandlers } from "../../tdlib/TdHandlers.ts";
import type { TdUpdate } from "../../tdlib/TdUpdate.ts";
import { FreshCounts } from "../postCard/FreshCounts.ts";
import type { Post } from "../postCard/Post.ts";

/** An album has at most ten messages, and any of them may have been named. */
const albumSize = 10;

/** One channel's post as it is now, found by any of its messages. */
export class OpenPost extends ChangeNotifier {
  state: "loading" | "loaded" | "failed" | "deleted" = "loading";
  error: unknown;
  post: Post | undefined;
  private readonly loading = new LatestRun();
  private counts: FreshCounts | undefined;

  constructor(
    private readonly td: TdAccount,
    private readonly chatId: number,
    private readonly messageId: number,
    private readonly ghostMode: ReadReceiptPolicy,
  ) {
    super();
  }

  /** Follows the post until the result is disposed. */
  open(): Disposable {
    const subscription = this.td.updates.listen((update) => handle(this.handlers, update));
    const counts = new FreshCounts(this.td, this.ghostMode);
    this.counts = counts;
    void this.load();
    return {
      dispose: () => {
        this.loading.cancel();
        subscription.dispose();
        counts.dispose();
      },
    };
  }

  async load(): Promise<void> {
    const isLatest = this.loading.next();
    if (!this.post) this.settle("loading");
    try {
      const messages = await this.find();
      if (!isLatest()) return;
      this.post = { chatId: this.chatId, messages };
      this.settle("loaded");
      this.counts?.see([this.post]);
    } catch (error) {
      if (!isLatest()) return;
      if (this.post && TdError.saysGone(error)) this.settle("deleted");
      if (this.post) return;
      this.error = error;
      this.settle("failed");
    }
  }

  private async find(): Promise<ChatMessage[]> {
    const { td, chatId: chat_id, messageId: message_id } = this;
    const found = await td.query({ "@type": "getMessage", chat_id, message_id });
    const messages = TDParse.messages({ messages: [found] });
    const album = messages[0]?.mediaAlbumId ?? 0n;
    if (album === 0n) return messages;
    const around = await td.query({
      "@type": "getChatHistory",
      chat_id,
      from_message_id: message_id,
      offset: -albumSize,
      limit: 2 * albumSize + 1,
      only_local: false,
    });
    const all = [...TDParse.messages(around), ...messages].filter(
      ({ mediaAlbumId }) => mediaAlbumId === album,
    );
    const unique = new Map(all.map((message) => [message.id, message]));
    return [...unique.values()].sort((a, b) => a.id - b.id);
  }

  private readonly handlers: TdHandlers<TdUpdate> = {
    zelkMessagesSkipped: ({ chat_id }) => {
      if (chat_id === this.chatId) void this.load();
    },
    ...messageChanges((chatId, id, change) => this.change(chatId, id, change)),
    updateDeleteMessages: ({ chat_id, message_ids, from_cache }) => {
      const { post } = this;
      if (!post || chat_id !== this.chatId || from_cache) return;
      const messages = post.messages.filter(({ id }) => !message_ids.includes(id));
      if (messages.length === post.messages.length) return;
      if (messages.length === 0) return this.settle("deleted");
      this.post = { ...post, messages };
      this.notifyListeners();
    },
  };

  private change(chatId: number, id: number, change: (message: ChatMessage) => ChatMessage): void {
    const { post } = this;
    if (chatId !== this.chatId || !post?.messages.some((message) => message.id === id)) return;
    this.post = {
      ...post,
      messages: post.messages.map((message) => (message.id === id ? change(message) : message)),
    };
    this.notifyListeners();
  }

  private settle(state: typeof this.state): void {
    this.state = state;
    this.notifyListeners();
  }
}
