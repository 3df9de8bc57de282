import { expect, it } from "vitest";
import { ChatListActions } from "../../src/chats/model/ChatListActions.ts";
import { TdJson } from "../../src/tdlib/TdJson.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { openLibraryAccount } from "./openLibraryAccount.ts";
import { seeded } from "./seededAccount.ts";
import { withSignedInLibrary, withTown } from "./withLibrary.ts";

describeLibrary("chats of the real library", () => {
  it("are complete with what it tells by itself, and stand in its order", () =>
    withSignedInLibrary(async (td) => {
      const { chats: store } = openLibraryAccount(td);

      const mainList = { "@type": "chatListMain" } as const;
      const reply = await td.query({ "@type": "getChats", chat_list: mainList, limit: 100 });
      const chats = store.list("main");
      expect(chats.map((chat) => chat.chatId)).toEqual(TdJson.integerArray(reply, "chat_ids"));
      expect(chats.find((chat) => chat.chatId === seeded.bot.id)).toMatchObject({
        kind: "bot",
        lastMessageText: `Hello from ${seeded.bot.firstName}`,
      });
      expect(store.savedMessages?.chatId).toBe(seeded.me.id);
      store.dispose();
    }));

  it("are marked as read although what their user has just written is still on its way", () =>
    withTown(async (library, { account: telegram, others, ana }) => {
      const account = openLibraryAccount(library);
      const { chats, td } = account;
      await chats.loadAll("main", () => true);
      others.say(ana, ana.id, "Are you there?");
      await expect.poll(() => chats.find(ana.chatId)?.unreadCount).toBe(1);
      telegram.rules.push({ method: "messages.sendMessage", isIgnored: true });
      const text = { "@type": "formattedText", text: "In a minute" } as const;
      const input_message_content = { "@type": "inputMessageText", text } as const;
      await td.query({ "@type": "sendMessage", chat_id: ana.chatId, input_message_content });
      await expect.poll(() => chats.find(ana.chatId)?.lastMessageText).toContain("In a minute");
      const actions = new ChatListActions(account, { suppressReadReceipts: false });
      await actions.markRead(chats.find(ana.chatId)!);
      await expect.poll(() => telegram.unreadIn(ana)).toEqual([]);
    }));
});
