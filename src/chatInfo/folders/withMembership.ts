import type { chatFolder } from "../../../protocol/generated/td.ts";

/** A folder that keeps all it is, apart from whether the chat is in it. */
export function withMembership(
  folder: chatFolder,
  chatId: number,
  isMember: boolean,
  /** The folder takes in chats like this one by itself. */
  isTakenIn: boolean,
): chatFolder {
  const others = (ids: readonly number[]) => ids.filter((id) => id !== chatId);
  const withIt = (ids: readonly number[]) => [...others(ids), chatId];
  const sorted = (ids: readonly number[]) => [...ids].sort((a, b) => a - b);
  const { pinned_chat_ids, included_chat_ids, excluded_chat_ids } = folder;
  return {
    ...folder,
    // A pinned chat is in the folder whatever else is said.
    pinned_chat_ids: isMember ? pinned_chat_ids : others(pinned_chat_ids),
    // Named there it would stay when the folder's own rules let it go, as one of unread chats does.
    included_chat_ids: sorted(isMember && !isTakenIn ? withIt(included_chat_ids) : others(included_chat_ids)),
    excluded_chat_ids: sorted(!isMember && isTakenIn ? withIt(excluded_chat_ids) : others(excluded_chat_ids)),
  };
}
