import { expect, it } from "vitest";
import { chatHistory } from "./chatHistory.ts";
import type { TdAccount } from "./TdAccount.ts";

const club = -1_000_000_000_601;
const step = 2 ** 20;
const id = (number: number) => number * step;
const range = (newest: number, oldest: number) =>
  Array.from({ length: newest - oldest + 1 }, (_, index) => newest - index);

/** An account whose library lost some messages that exist. It has them again once they were asked for. */
function account(there: readonly number[], exist: readonly number[]) {
  const told = new Set(there);
  const asked: number[][] = [];
  const tell = (number: number) => ({ id: id(number) });
  const query = async (request: { "@type": string; message_ids?: number[] }) => {
    if (request["@type"] === "getChatHistory") return { messages: [...told].sort((a, b) => b - a).map(tell) };
    const numbers = request.message_ids!.map((one) => one / step);
    asked.push(numbers);
    for (const number of numbers) if (exist.includes(number)) told.add(number);
    return { messages: numbers.map((number) => (told.has(number) ? tell(number) : null)) };
  };
  const td = { query } as unknown as TdAccount;
  const read = async (
    from: number,
    more: { offset?: number; only_local?: boolean; chat_id?: number } = {},
  ) => {
    const request = { chat_id: club, from_message_id: id(from), offset: 0, limit: 40, only_local: false };
    const page = await chatHistory(td, { "@type": "getChatHistory", ...request, ...more });
    return page.map((message) => message.id / step);
  };
  return { read, asked };
}

it("puts back what the library lost, wherever it lies in the page", async () => {
  const all = range(400, 1);
  expect(await account([62, 1], all).read(63)).toEqual(range(62, 1));
  expect(await account([5], all).read(63)).toEqual(range(62, 5));
  expect(await account([300, 150], all).read(0)).toEqual(range(300, 150));
  expect(await account([20, 4, 1], all).read(21)).toEqual(range(20, 1));
  expect(await account([99, 88, 50, 49], [60]).read(100)).toEqual([99, 88, 60, 50, 49]);
  expect(await account([63, 62, 3, 2], all).read(3, { offset: -30 })).toEqual(range(63, 2));
});

it("asks once for many that were deleted, and not for a few", async () => {
  const { read, asked } = account([99, 88, 50, 49], []);
  expect(await read(100)).toEqual([99, 88, 50, 49]);
  expect(await read(100)).toEqual([99, 88, 50, 49]);
  expect(asked).toEqual([range(87, 51)]);
});

it("takes from the database alone only what is next to the message", async () => {
  const { read, asked } = account([80, 79, 30, 29], range(100, 1));
  const only_local = true;
  expect(await read(81, { only_local })).toEqual([80, 79]);
  expect(await read(0, { only_local })).toEqual([80, 79]);
  expect(await read(30, { only_local, offset: -30 })).toEqual([30, 29]);
  expect(await read(100, { only_local })).toEqual([]);
  expect(await read(50, { only_local, offset: -30 })).toEqual([]);
  // In other chats numbers tell nothing.
  expect(await read(100, { only_local, chat_id: 1001 })).toEqual([80, 79, 30, 29]);
  expect(asked).toEqual([]);
});
