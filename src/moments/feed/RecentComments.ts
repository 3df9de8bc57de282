import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { Disposable } from "../../base/Disposable.ts";
import type { UnwantedMessages } from "../../people/UnwantedMessages.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { messageChanges } from "../../records/messageChanges.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { handle, type TdHandlers } from "../../tdlib/TdHandlers.ts";
import type { TdUpdate } from "../../tdlib/TdUpdate.ts";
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
  private readonly subscription: Disposable;

  constructor(
    private readonly td: Pick<TdAccount, "query" | "updates">,
    private readonly unwanted: Pick<UnwantedMessages, "has">,
  ) {
    super();
    this.subscription = td.updates.listen((update) => handle(this.handlers, update));
  }

  override dispose(): void {
    this.subscription.dispose();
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

  private readonly handlers: TdHandlers<TdUpdate> = {
    updateDeleteMessages: ({ chat_id, message_ids, from_cache }) => {
      if (from_cache) return;
      this.change(chat_id, message_ids, () => []);
      // Older ones take their place.
      this.askNext();
    },
    ...messageChanges((chatId, id, change) => this.change(chatId, [id], (comment) => [change(comment)])),
  };

  private change(
    chatId: number,
    ids: readonly number[],
    change: (comment: ChatMessage) => readonly ChatMessage[],
  ): void {
    const isMeant = (comment: ChatMessage) => comment.chatId === chatId && ids.includes(comment.id);
    for (const [key, { post, comments }] of this.known) {
      if (!comments.some(isMeant)) continue;
      const changed = comments.flatMap((comment) => (isMeant(comment) ? change(comment) : [comment]));
      this.known.set(key, { post, comments: changed });
      if (changed.length < comments.length) this.wanted = [post, ...this.wanted];
      this.notifyListeners();
    }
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
