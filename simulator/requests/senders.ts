/*
 * Lists the senders a user can write as in a chat and stores the one chosen. The list is worked
 * out anew from the groups and the user's status in them, while the choice is kept in the chat's
 * record.
 */
import type * as td from "../../protocol/generated/td.ts";
import { asStored } from "../core/asStored.ts";
import { mixed, ok, refuse, server } from "../core/requests.ts";
import { isAdministrator } from "../state/members.ts";
import { fromChat, fromUser } from "../world/message.ts";

/** In whose name the user writes: their own, or that of a channel they run. */
export const senderRequests = {
  ...server({
    getChatAvailableMessageSenders(account, { chat_id }) {
      const { chats, users } = account.world;
      const group = chats.groupOf(chats.get(chat_id));
      // The user comes first and is the only sender unless the chat is a group with usernames that
      // isn't a channel.
      const senders = [fromUser(users.me)];
      if (group && !group.is_channel && group.usernames) {
        for (const chat of chats.all) {
          const own = chats.groupOf(chat);
          // A channel is offered only if the user is an administrator there.
          if (own?.is_channel && isAdministrator(own.status)) senders.push(fromChat(chat.id));
        }
      }
      return {
        "@type": "chatMessageSenders",
        senders: senders.map((sender) => ({ "@type": "chatMessageSender", sender, needs_premium: false })),
      };
    },
  }),

  ...mixed({
    async setChatMessageSender(account, { chat_id, message_sender_id }) {
      if (!message_sender_id) return refuse(400, "Message sender must be non-empty");
      const sender = asStored<td.MessageSender>(message_sender_id);
      // Stored and announced before the server is asked. A refusal then reaches the caller through
      // the await, but the new sender stays.
      account.world.chats.change(
        account.world.chats.get(chat_id),
        { message_sender_id: sender },
        { "@type": "updateChatMessageSender", chat_id, message_sender_id: sender },
      );
      // TDLib goes on with it when that refuses.
      await account.askServer("setChatMessageSender");
      return ok;
    },
  }),
};
