import { expect, test } from "vitest";
import type { AnswerRule } from "../../simulator/AnswerRules.ts";
import { ChatSearch } from "../../src/chat/search/ChatSearch.ts";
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

test("a group that became another one still finds what was said before, and says so when it can't", async () => {
  const answers: Record<string, AnswerRule> = {};
  const account = await SimulatedAccount.start({ answers });
  const { td, chats } = account.account;
  await chats.load("main", 100);
  chats.publish();
  const groups = chats.list("main").filter(({ kind }) => kind === "group");
  const old = groups.find(({ chatId }) => account.account.people.group(chatId)?.["@type"] === "basicGroup")!;
  const { id } = await td.query({ "@type": "upgradeBasicGroupChatToSupergroupChat", chat_id: old.chatId });
  const word = (
    await td.query({ "@type": "searchChatMessages", chat_id: old.chatId, query: "the", limit: 1 })
  ).messages[0]!;
  const search = new ChatSearch(account.account, id);
  const isDone = () => expect.poll(() => search.state).not.toBe("loading");
  answers.getSupergroupFullInfo = { refused: 1, error: "500 Busy" };
  search.type("the");
  await isDone();
  expect([search.items, search.state]).toEqual([[], "failed"]);
  delete answers.getSupergroupFullInfo;
  search.retry();
  await isDone();
  expect(search.items[0]).toMatchObject({ id: word.id, chatId: old.chatId });
  search.dispose();
  account.close();
});
