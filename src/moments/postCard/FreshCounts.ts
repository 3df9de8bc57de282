import type { Disposable } from "../../base/Disposable.ts";
import type { ReadReceiptPolicy } from "../../chat/model/ChatModelServices.ts";
import { keepOpen } from "../../tdlib/keepOpen.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { Post } from "./Post.ts";

/**
 * Has Telegram tell how often the posts in view are seen, liked and commented on by now. In this way their channels stay
 * as unread as they were.
 */
export class FreshCounts implements Disposable {
  private posts: readonly Post[] = [];
  private readonly asked = new Set<string>();
  private readonly openChannels = new Map<number, Disposable>();
  private readonly connection: Disposable;
  private isDisposed = false;

  constructor(
    private readonly td: TdAccount,
    private readonly ghostMode: ReadReceiptPolicy,
  ) {
    this.connection = td.updates.listen((update) => {
      if (update["@type"] === "updateConnectionState" && update.state["@type"] === "connectionStateReady")
        void this.askAgain();
    });
  }

  dispose(): void {
    this.isDisposed = true;
    this.see([]);
    this.connection.dispose();
  }

  /** Nobody tells what happened without a connection. */
  private async askAgain(): Promise<void> {
    const { posts } = this;
    this.see([]);
    this.asked.clear();
    // Whoever else shows the same channels lets go of them as well: TDLib has to hear that they are opened again.
    await Promise.resolve();
    if (!this.isDisposed) this.see(posts);
  }

  /** These are in view now, and no others. */
  see(posts: readonly Post[]): void {
    this.posts = posts;
    const seen = this.ghostMode.suppressReadReceipts ? [] : posts;
    this.keepOpenOnly(new Set(seen.map(({ chatId }) => chatId)));
    for (const post of seen) if (!this.asked.has(Post.key(post))) this.ask(post);
  }

  /** TDLib asks for likes only in open chats, and there only once. */
  private keepOpenOnly(channels: ReadonlySet<number>): void {
    for (const [chatId, hold] of this.openChannels) {
      if (channels.has(chatId)) continue;
      hold.dispose();
      this.openChannels.delete(chatId);
    }
    for (const chatId of channels)
      if (!this.openChannels.has(chatId)) this.openChannels.set(chatId, keepOpen(this.td, chatId));
  }

  private ask(post: Post): void {
    this.asked.add(Post.key(post));
    void this.td.ask({
      "@type": "viewMessages",
      chat_id: post.chatId,
      message_ids: post.messages.map(({ id }) => id),
      source: { "@type": "messageSourceHistoryPreview" },
      force_read: false,
    });
  }
}
