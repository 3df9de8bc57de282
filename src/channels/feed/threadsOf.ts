import type { ChatMessage } from "../../records/ChatMessage.ts";

interface CommentThread {
  readonly comment: ChatMessage;
  /** What was said to it, the oldest first. */
  readonly answers: readonly ChatMessage[];
}

/** Puts answers below the comments that they belong to. The most liked comment comes first, then the oldest. */
export function threadsOf(
  comments: readonly ChatMessage[],
  likesOf: (comment: ChatMessage) => number,
): readonly CommentThread[] {
  const byId = new Map(comments.map((comment) => [comment.id, comment]));
  const answers = new Map<ChatMessage, ChatMessage[]>();
  for (const comment of comments) {
    let first = comment;
    for (let next: ChatMessage | undefined = comment; next; next = byId.get(next.replyToMessageId ?? 0))
      first = next;
    if (first === comment) answers.set(comment, []);
    else answers.get(first)?.push(comment);
  }
  return [...answers]
    .map(([comment, its]) => ({ comment, answers: its }))
    .sort((a, b) => likesOf(b.comment) - likesOf(a.comment) || a.comment.id - b.comment.id);
}
