import { refuse } from "../core/requests.ts";
import type { Chat } from "./Chat.ts";
import { isThere } from "./members.ts";
import type { World } from "./World.ts";

/** Only members read what is written in a private group or channel. */
export function needAccess(world: World, chat: Chat): void {
  if (!canRead(world, chat)) refuse(400, "Can't access the chat");
}

function canRead(world: World, chat: Chat): boolean {
  const group = world.chats.groupOf(chat);
  if (!group || isThere(group.status)) return true;
  const isPublic = group.has_linked_chat || (group.usernames?.active_usernames.length ?? 0) > 0;
  return isPublic && group.status["@type"] !== "chatMemberStatusBanned";
}

/** What the user can't read any more, TDLib forgets; what never left it is gone for good. */
export function forgetUnreadable(world: World, chat: Chat): void {
  if (canRead(world, chat)) return;
  const message_ids = knownMessages(chat);
  for (const { id, sending_state } of chat.messages.written) if (sending_state) chat.messages.remove(id);
  chat.known.clear();
  if (message_ids.length === 0) return;
  world.emit({ "@type": "updateChatLastMessage", chat_id: chat.id, positions: [] });
  const isGone = { is_permanent: false, from_cache: false };
  world.emit({ "@type": "updateDeleteMessages", chat_id: chat.id, message_ids, ...isGone });
}

/** Those that the program can have seen in this run. */
export function knownMessages(chat: Chat): number[] {
  const known = Math.max(chat.known.around(Number.MAX_SAFE_INTEGER)?.from ?? 0, chat.atHand);
  const ids: number[] = [];
  for (const id of chat.messages.idsBelow(Number.MAX_SAFE_INTEGER)) {
    if (id < known) break;
    ids.push(id);
  }
  return ids;
}
