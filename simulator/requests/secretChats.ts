/*
 * Creates, looks up and closes secret chats. A new one gets two records, the secret chat with its
 * state and an ordinary chat that refers to it, tied together by secretChatId. It starts as
 * pending, and a delayed step makes it ready with a key hash.
 */
import type * as td from "../../protocol/generated/td.ts";
import { newId } from "../core/newId.ts";
import { local, ok, refuse, server } from "../core/requests.ts";
import { toBase64 } from "../media/bytes.ts";
import { Chat, secretChatId } from "../state/Chat.ts";
import { MessageStore } from "../state/MessageStore.ts";
import { blankChat, openPrivateChat } from "../state/openPrivateChat.ts";

export const secretChatRequests = {
  ...local({
    getSecretChat: (account, { secret_chat_id }) =>
      account.world.chats.secretChats.get(secret_chat_id) ?? refuse(400, "Secret chat not found"),
    // Creates nothing: the request gives the chat of a secret chat that is already there.
    createSecretChat: (account, { secret_chat_id }) =>
      account.world.chats.object(account.world.chats.get(secretChatId(secret_chat_id))),
  }),

  ...server({
    /** The other side has to come online before it can be written in. */
    createNewSecretChat(account, { user_id }) {
      const { chats } = account.world;
      // The title and photo are copied from the private chat with the same user.
      const { title, photo } = openPrivateChat(account.world, user_id).record;
      const id = newId();
      const created: td.secretChat = {
        "@type": "secretChat",
        id,
        user_id,
        state: { "@type": "secretChatStatePending" },
        is_outbound: true,
        key_hash: "",
        layer: 144,
      };
      chats.secretChats.set(id, created);
      const type: td.ChatType = { "@type": "chatTypeSecret", secret_chat_id: id, user_id };
      const chat = chats.add(
        new Chat(blankChat({ id: secretChatId(id), type, title, photo }), new MessageStore()),
      );
      // The answer goes out while the state is still pending, and the change follows later.
      account.later(1_500, () => {
        // The bytes depend on the id alone, so chats with different ids can differ in their key.
        // For id 5 they begin with 5, 36, 67, and the tenth, 284, is cut to 28.
        const key_hash = toBase64(Uint8Array.from({ length: 36 }, (_, i) => (i * 31 + id) & 255));
        chats.changeSecretChat(id, { state: { "@type": "secretChatStateReady" }, key_hash });
      });
      return chats.object(chat);
    },

    closeSecretChat(account, { secret_chat_id }) {
      account.world.chats.changeSecretChat(secret_chat_id, { state: { "@type": "secretChatStateClosed" } });
      return ok;
    },
  }),
};
