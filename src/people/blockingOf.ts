import type { TdUpdate } from "../tdlib/TdUpdate.ts";

/**
 * Whether the user has somebody blocked by now, a user or, below 0, a chat; undefined for updates that don't tell. TDLib
 * answers such a wish before it asks Telegram, so only updates say what became of it. Who has no chat is told of by their
 * profile alone.
 */
export function blockingOf(
  update: TdUpdate,
): { readonly id: number; readonly isBlocked: boolean } | undefined {
  const isBlocked = (list: { readonly "@type": string } | undefined) => list?.["@type"] === "blockListMain";
  // A private chat has the id of its user.
  if (update["@type"] === "updateChatBlockList")
    return { id: update.chat_id, isBlocked: isBlocked(update.block_list) };
  if (update["@type"] === "updateUserFullInfo")
    return { id: update.user_id, isBlocked: isBlocked(update.user_full_info.block_list) };
  return undefined;
}
