import { ok, refuse, server } from "../core/requests.ts";
import { deleteFrom } from "./messageActions.ts";
import { leave } from "./groups.ts";

/** Chats that go, as a whole or only for the user. */
export const leavingRequests = server({
  deleteChatHistory(account, { chat_id, remove_from_chat_list, revoke }) {
    const chat = account.world.chats.get(chat_id);
    const { can_be_deleted_for_all_users: forAll, can_be_deleted_only_for_self: forSelf } = chat.record;
    if (revoke ? !forAll : !forSelf) refuse(400, "Chat history can't be deleted");
    deleteFrom(account, chat, [...chat.messages.idsBelow(Number.MAX_SAFE_INTEGER)]);
    if (remove_from_chat_list) account.world.chats.move(chat, null);
    return ok;
  },

  deleteChat(account, { chat_id }) {
    const chat = account.world.chats.get(chat_id);
    if (!chat.record.can_be_deleted_for_all_users) refuse(400, "Not enough rights to delete the chat");
    deleteFrom(account, chat, [...chat.messages.idsBelow(Number.MAX_SAFE_INTEGER)]);
    if (chat_id < 0) leave(account, chat);
    else account.world.chats.move(chat, null);
    return ok;
  },
});
