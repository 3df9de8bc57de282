import { expect, test } from "vitest";
import { searchChat } from "../../src/tdlib/searchChat.ts";
import { SimulatedAccount } from "./SimulatedAccount.ts";

test.each(["secret", "group"])("finds what was said in a chat, page after page: %s", async (kind) => {
  const account = await SimulatedAccount.start();
  const { td, chats } = account.account;
  await chats.load("main", 100);
  chats.publish();
  const { chatId: chat_id } = chats.list("main").find((chat) => chat.kind === kind)!;
  const found = new Set<number>();
  let next = "";
  do {
    const page = await searchChat(td, { chat_id, query: "s", limit: 1 }, next);
    for (const { id } of page.messages) found.add(id);
    next = found.size < 9 ? page.next : "";
  } while (next);
  expect(found.size).toBeGreaterThan(1);
  account.close();
});
