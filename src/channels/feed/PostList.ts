import { shallowEqual } from "../../base/useSelector.ts";
import type { ChatViewModel } from "../../chat/model/ChatViewModel.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";

/** One post: a message, or several that were sent together. The records are the model's. */
export interface TopicPost {
  /** Stays the same while the post is being sent. */
  readonly key: string;
  /** The oldest first. */
  readonly messageIds: readonly number[];
}

interface Role {
  readonly isPost: boolean;
  /** What it answers, what that answers, and so on. */
  readonly above: readonly number[];
}

type Conversation = Pick<ChatViewModel, "messages" | "message" | "rowKey">;

/**
 * Sorts a forum's messages into posts and comments. A message that answers none is a post; what answers it, directly
 * or not, are its comments. An answer to something that isn't loaded is shown as a post too, since nobody would find
 * it otherwise, and stays one: what somebody reads doesn't vanish when older messages arrive.
 */
export class PostList {
  /** The newest first; a new list object when other posts are in it. */
  posts: readonly TopicPost[] = [];
  private comments = new Map<number, TopicPost[]>();
  private builtFrom: readonly ChatMessage[] | undefined;
  /** What each was when it was first seen. What it answers may be deleted since. */
  private readonly roles = new Map<string, Role>();

  constructor(private readonly model: Conversation) {}

  /** False when nothing changed. */
  update(): boolean {
    const { messages } = this.model;
    if (messages === this.builtFrom) return false;
    this.builtFrom = messages;
    const old = new Map(this.posts.map((post) => [post.key, post]));
    const posts: TopicPost[] = [];
    this.comments = new Map();
    for (const group of this.groups(messages)) {
      const known = old.get(group.key);
      const post = known && shallowEqual(known.messageIds, group.messageIds) ? known : group;
      const { isPost, above } = this.roleOf(post);
      if (isPost) posts.push(post);
      for (const id of above) {
        const others = this.comments.get(id);
        if (others) others.push(post);
        else this.comments.set(id, [post]);
      }
    }
    this.posts = posts.reverse();
    return true;
  }

  /** All that answers a post, the oldest first. */
  commentsOf({ messageIds }: TopicPost): readonly TopicPost[] {
    return messageIds.length === 1
      ? (this.comments.get(messageIds[0]!) ?? [])
      : messageIds.flatMap((id) => this.comments.get(id) ?? []);
  }

  private roleOf({ key, messageIds }: TopicPost): Role {
    const before = this.roles.get(key);
    const now = this.aboveOf(this.model.message(messageIds[0]!)!);
    const above = before && before.above.length > now.length ? before.above : now;
    const isOfLoaded = above.length > 0 && this.model.message(above.at(-1)!) !== undefined;
    const role = { isPost: before?.isPost ?? !isOfLoaded, above };
    this.roles.set(key, role);
    return role;
  }

  private *groups(messages: readonly ChatMessage[]): Generator<TopicPost> {
    for (let start = 0, end = 0; start < messages.length; start = end) {
      const first = messages[start]!;
      end = start + 1;
      if (first.isService) continue;
      while (first.mediaAlbumId !== 0n && messages[end]?.mediaAlbumId === first.mediaAlbumId) end++;
      const messageIds = messages.slice(start, end).map(({ id }) => id);
      yield { key: `post-${this.model.rowKey(first.id)}`, messageIds };
    }
  }

  private aboveOf(message: ChatMessage): readonly number[] {
    const above: number[] = [];
    for (let answer: ChatMessage | undefined = message; answer; answer = this.model.message(above.at(-1)!)) {
      const { id, replyToMessageId: target, replyToChatId, replyToIsDeleted } = answer;
      if (target === undefined || replyToChatId !== undefined || replyToIsDeleted || target >= id) break;
      // Topics begin with a message of Telegram's own.
      if (this.model.message(target)?.isService) break;
      above.push(target);
    }
    return above;
  }
}
