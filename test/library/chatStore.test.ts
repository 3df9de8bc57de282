import { expect, it } from "vitest";
import { TdJson } from "../../src/tdlib/TdJson.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { openLibraryAccount } from "./openLibraryAccount.ts";
import { seeded } from "./seededAccount.ts";
import { withSignedInLibrary } from "./withLibrary.ts";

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
});
