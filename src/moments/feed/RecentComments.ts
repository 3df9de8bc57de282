import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../base/Disposable.ts";
import type { UnwantedMessages } from "../../people/UnwantedMessages.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { followMessages, type Renew } from "../../records/followMessages.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { Post } from "../postCard/Post.ts";

const mostShown = 3;
const mostRequests = 2;

interface Known {
  readonly post: Post;
  readonly comments: readonly ChatMessage[];
}

/** The newest comments of the posts that are being read. */
export class RecentComments extends ChangeNotifier {
  private readonly known = new Map<string, Known>();
  private wanted: readonly Post[] = [];
  private readonly asking = new Set<string>();
  private readonly connections = new DisposableStore();

  constructor(
    private readonly td: Pick<TdAccount, "query" | "updates">,
    private readonly unwanted: Pick<UnwantedMessages, "addListener" | "has">,
  ) {
    super();
    this.connections.add(followMessages(td.updates, (renew) => this.change(renew)));
    this.connections.add(unwanted.addListener(() => this.change((comments) => [...comments])));
  }

  override dispose(): void {
    this.connections.dispose();
    super.dispose();
  }

  /** How many there are to show. */
  static shownOf(post: Post): number {
    return Math.min(mostShown, Post.discussed(post).commentCount);
  }

  of(post: Post): readonly ChatMessage[] | undefined {
    return this.known.get(Post.key(post))?.comments;
  }

  /** Asks for what these posts lack; posts that left the view aren't asked for any more. */
  want(posts: readonly Post[]): void {
    this.wanted = posts.filter((post) => this.isLacking(post));
    this.askNext();
  }

  private change(renew: Renew): void {
    for (const [key, { post, comments }] of this.known) {
      const renewed = renew(comments);
      if (renewed === comments) continue;
      const left = renewed.filter((comment) => !this.unwanted.has(comment));
      this.known.set(key, { post, comments: left });
      // Older ones take the place of those that have gone.
      if (left.length < comments.length) this.wanted = [post, ...this.wanted];
      this.notifyListeners();
    }
    this.askNext();
  }

  private isLacking(post: Post): boolean {
    const { commentCount, lastCommentMessageId } = Post.discussed(post);
    const known = this.known.get(Post.key(post));
    if (!known) return commentCount > 0;
    const before = Post.discussed(known.post);
    return commentCount !== before.commentCount || lastCommentMessageId !== before.lastCommentMessageId;
  }

  private askNext(): void {
    while (this.asking.size < mostRequests) {
      const next = this.wanted.find((post) => !this.asking.has(Post.key(post)));
      if (!next || this.isDisposed) return;
      this.wanted = this.wanted.filter((post) => post !== next);
      void this.load(next);
    }
  }

  private async load(post: Post): Promise<void> {
    const key = Post.key(post);
    const { chatId } = post;
    const { id } = Post.discussed(post);
    this.asking.add(key);
    try {
      const page = await this.td.query({
        "@type": "getMessageThreadHistory",
        chat_id: chatId,
        message_id: id,
        from_message_id: 0,
        offset: 0,
        // The post itself may be among them.
        limit: mostShown + 1,
      });
      const comments = TDParse.messages(page).filter(
        (message) => !message.isService && !isPostItself(message, chatId) && !this.unwanted.has(message),
      );
      this.known.set(key, { post, comments: comments.slice(0, mostShown).reverse() });
      this.notifyListeners();
    } catch {
      // They are asked for again when the post is next in view.
    }
    this.asking.delete(key);
    this.askNext();
  }
}

/** The copy of a channel's post that opens its thread in the group. */
function isPostItself({ senderId, forwardFromChatId }: ChatMessage, chatId: number): boolean {
  return senderId === chatId && forwardFromChatId === chatId;
}
