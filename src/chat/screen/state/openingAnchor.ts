import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { MessageAnchor } from "./ChatAnchors.ts";

/** Where a message stands: so far below the upper edge of the view, in pixels or as a share of its height. */
export type OpeningAnchor = MessageAnchor | ShareAnchor;

interface ShareAnchor {
  readonly messageId: number;
  readonly share: number;
  /** What is said above the message stands there, and the message below that. */
  readonly withHeading?: boolean;
}

interface Opening {
  /** The visible ones of the first window. */
  readonly messages: readonly ChatMessage[];
  /** The message that the chat was opened at. */
  readonly targetId?: number;
  readonly leftAt?: MessageAnchor;
  readonly openAtLatest: boolean;
  readonly firstUnreadId?: number;
  readonly unreadCount: number;
  readonly lastReadId: number;
  readonly hasNewerMessages: boolean;
}

/** Of a message that was asked for. */
export const targetShare = 0.3;

/** Of the first new message, with what is said above it: the end of what was read stays in view. */
export const unreadShare = 0.12;

export const unreadAnchor = (messageId: number): ShareAnchor => ({
  messageId,
  share: unreadShare,
  withHeading: true,
});

/** Where a chat opens. */
export function openingAnchor(opening: Opening): OpeningAnchor | "end" {
  const { messages, targetId, leftAt, firstUnreadId } = opening;
  const isThere = (id: number) => messages.some((message) => message.id === id);
  if (targetId !== undefined && isThere(targetId)) return { messageId: targetId, share: targetShare };
  if (leftAt && isThere(leftAt.messageId)) return leftAt;
  if (opening.openAtLatest) return "end";
  if (firstUnreadId !== undefined) return unreadAnchor(firstUnreadId);
  // What was read last may be deleted or hidden: then the one before it.
  const lastRead = messages.findLast(({ id }) => id <= opening.lastReadId);
  if (lastRead && (opening.unreadCount > 0 || opening.hasNewerMessages))
    return { messageId: lastRead.id, share: targetShare };
  return "end";
}
