/*
 * Leaves chats, deletes them and empties their history. Deleting a chat and deleting its history
 * share one routine, which empties the chat and then runs a step that the caller passes in for
 * leaving or hiding it.
 */
import type { Account } from "../Account.ts";
import { mixed, ok, refuse, server } from "../core/requests.ts";
import { knownMessages } from "../state/access.ts";
import type { Chat } from "../state/Chat.ts";
import { writtenPlace } from "../state/ChatLists.ts";
import { heirOf, leaveGroup } from "../state/leaveGroup.ts";
import { readUpTo } from "./chats.ts";

function clearHistory(account: Account, chat: Chat, leave?: () => void): void {
  // Collected first, because once the messages are cleared nothing tells which ones the app has to
  // drop.
  const message_ids = knownMessages(chat);
  // Reading up to the top and noting the place both need the messages, so they come before the
  // clearing.
  readUpTo(account.world, chat, chat.messages.topId);
  chat.emptiedPlace = writtenPlace(chat);
  chat.messages.clear();
  chat.pinnedMessages = [];
  account.world.chats.lastMessageChanged(chat);
  // Runs on the emptied chat, but before the app is told which messages are gone.
  leave?.();
  account.emit({
    "@type": "updateDeleteMessages",
    chat_id: chat.id,
    message_ids,
    is_permanent: true,
    from_cache: false,
  });
}

/** Chats that go, as a whole or only for the user. */
export const leavingRequests = {
  ...server({
    getChatOwnerAfterLeaving(account, { chat_id }) {
      const { chats, users } = account.world;
      // The refusal happens while the argument is worked out, so no user is looked up without an
      // heir.
      return users.get(heirOf(account.world, chats.get(chat_id)) ?? refuse(400, "There is no next owner"));
    },

    leaveChat(account, { chat_id }) {
      const chat = account.world.chats.get(chat_id);
      if (chat_id > 0) refuse(400, "Chat member status can't be changed in private chats");
      leaveGroup(account.world, chat);
      return ok;
    },

    deleteChat(account, { chat_id }) {
      const chat = account.world.chats.get(chat_id);
      if (!chat.record.can_be_deleted_for_all_users) refuse(400, "Not enough rights to delete the chat");
      clearHistory(account, chat, () => {
        // Negative ids are groups and channels, which have to be left. A private chat only goes
        // from the list.
        if (chat_id < 0) leaveGroup(account.world, chat);
        else account.world.chats.move(chat, null);
      });
      return ok;
    },
  }),

  ...mixed({
    /** What is written from now on stays, however long Telegram takes. */
    async deleteChatHistory(account, { chat_id, remove_from_chat_list, revoke }) {
      const chat = account.world.chats.get(chat_id);
      const { can_be_deleted_for_all_users: forAll, can_be_deleted_only_for_self: forSelf } = chat.record;
      // Deleting for everybody and deleting for oneself are separate permissions, and only the one
      // that was asked for counts.
      if (revoke ? !forAll : !forSelf) refuse(400, "Chat history can't be deleted");
      clearHistory(account, chat, () => remove_from_chat_list && account.world.chats.move(chat, null));
      await account.askServer("deleteChatHistory");
      return ok;
    },
  }),
};
