import { beforeEach, expect, it, vi } from "vitest";
import { nothingBlocked } from "../app/testing/openTestAccounts.ts";
import { textMessage } from "../chats/store/testing/startChats.ts";
import { BlockedPeople } from "../people/BlockedPeople.ts";
import { UnwantedMessages } from "../people/UnwantedMessages.ts";
import type { ScriptedBindings } from "../tdlib/testing/ScriptedBindings.ts";
import { startTestClient } from "../tdlib/testing/startTestClient.ts";
import { MessagePages } from "./MessagePages.ts";

let library: ScriptedBindings;
let unwanted: UnwantedMessages;
let pages: MessagePages;
/** Who wrote the messages 6 to 1, two on each page. */
const writers = [20, 20, 21, 20, 21, 21];
const ids = () => pages.items.map(({ id }) => id);

beforeEach(async () => {
  const started = await startTestClient();
  library = started.library;
  const td = started.client.activeAccount;
  unwanted = new UnwantedMessages(new BlockedPeople(td), nothingBlocked);
  const ask = async (start: string) => {
    const first = Number(start);
    const messages = writers
      .slice(first, first + 2)
      .map((writer, index) => textMessage(6 - first - index, writer, "Hello", { chat_id: -5 }));
    return { messages: messages as never, next: first < 4 ? `${first + 2}` : "" };
  };
  pages = new MessagePages({ td, unwanted }, ask);
  await pages.loadMore();
  expect(ids()).toEqual([6, 5]);
});

const block = (isBlocked: boolean) =>
  library.push({
    "@type": "updateChatBlockList",
    chat_id: 20,
    block_list: isBlocked ? { "@type": "blockListMain" } : undefined,
  });

it("goes on to the next page when all of the first was deleted", async () => {
  const deletion = { chat_id: -5, message_ids: [6, 5], is_permanent: true, from_cache: false };
  library.push({ "@type": "updateDeleteMessages", ...deletion });
  await vi.waitFor(() => expect(ids()).toEqual([4, 3]));
});

it("has the messages of somebody again who isn't blocked any more", async () => {
  block(true);
  await vi.waitFor(() => expect(ids()).toEqual([4]));
  block(false);
  await vi.waitFor(() => expect(ids()).toEqual([6, 5]), { timeout: 3000 });
});

it("judges nothing anew for what happens elsewhere", () => {
  const judging = vi.spyOn(unwanted, "has");
  const change = { "@type": "updateMessageEdited", message_id: 6, edit_date: 9 };
  library.push({ ...change, chat_id: -6 });
  expect(judging).not.toHaveBeenCalled();
  library.push({ ...change, chat_id: -5 });
  expect(judging).toHaveBeenCalled();
});

it("asks anew after a break, of which TDLib tells only the end", async () => {
  writers.unshift(21);
  library.push({ "@type": "updateChatLastMessage", chat_id: -5, positions: [] });
  library.push({ "@type": "updateNewMessage", message: textMessage(9, 21, "Hello", { chat_id: -5 }) });
  await vi.waitFor(() => expect(pages.items[0]?.senderId).toBe(21), { timeout: 3000 });
});
