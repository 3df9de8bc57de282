import type { ChatMessage } from "../../../tdlib/records/ChatMessage.ts";
import type { SessionPlace } from "./sessionPlaces.ts";

/** A message, and how far below the upper edge of the view it stands, as a share of the view's height or in pixels. */
export type MessagePlace = { readonly messageId: number; readonly share: number } | SessionPlace;

interface Opening {
  /** The visible ones of the first window. */
  readonly messages: readonly ChatMessage[];
  /** The message that the chat was opened at. */
  readonly targetId?: number;
  readonly leftAt?: SessionPlace;
  readonly openAtLatest: boolean;
  readonly firstUnreadId?: number;
  readonly unreadCount: number;
  readonly lastReadId: number;
  readonly hasNewerMessages: boolean;
}

/** Of a message that was asked for. */
export const targetShare = 0.3;
export const dividerShare = 0.12;

/** Where a chat opens. */
export function openingPlace(opening: Opening): MessagePlace | "end" {
  const { messages, targetId, leftAt, firstUnreadId } = opening;
  const isThere = (id: number) => messages.some((message) => message.id === id);
  if (targetId !== undefined && isThere(targetId)) return { messageId: targetId, share: targetShare };
  if (leftAt && isThere(leftAt.messageId)) return leftAt;
  if (opening.openAtLatest) return "end";
  if (firstUnreadId !== undefined) return { messageId: firstUnreadId, share: dividerShare };
  // What was read last may be deleted or hidden: then the one before it.
  const lastRead = messages.findLast(({ id }) => id <= opening.lastReadId);
  if (lastRead && (opening.unreadCount > 0 || opening.hasNewerMessages))
    return { messageId: lastRead.id, share: targetShare };
  return "end";
}
