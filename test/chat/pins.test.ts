import { afterEach, beforeEach, expect, it } from "vitest";
import type { World } from "../../simulator/state/World.ts";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { messagePins } from "../../src/chat/model/header/messagePins.ts";
import { quiet, SimulatedAccount } from "./SimulatedAccount.ts";

const chat = "Canal Street 14";

const worlds = new Map<number, World>();
let account: SimulatedAccount;
let model: ChatViewModel;

async function open(): Promise<void> {
  model = await account.open(chat, { openAtLatest: true });
  await quiet();
}
beforeEach(async () => {
  account = await SimulatedAccount.start({ worlds });
  await open();
});
afterEach(() => {
  account.close();
  worlds.clear();
});

const pinned = () => model.pinnedMessages.map(({ id }) => id);

it("what is pinned without a line shows at once, and is pinned by the next run", async () => {
  const before = pinned();
  const message = model.messages.findLast(({ isService, id }) => !isService && !before.includes(id))!;
  await account.client.query({ "@type": "setNetworkType", type: { "@type": "networkTypeNone" } });
  void model.pinTodo(message);
  expect(pinned()).toEqual([message.id, ...before]);
  if (before[0]) void model.unpinTodo(model.pinnedMessages[1]!);
  expect(pinned()).toEqual([message.id, ...before.slice(1)]);
  account.close();
  account = await SimulatedAccount.start({ worlds }, account);
  await open();
  await expect.poll(() => account.kept.filter((entry) => entry.startsWith("choice."))).toEqual([]);
  await expect.poll(pinned).toEqual([message.id, ...before.slice(1)]);
});

it("each pinned message can be taken off, not only the one in the bar", async () => {
  const [first, second, third] = model.messages.filter(
    ({ isService, id }) => !isService && !pinned().includes(id),
  );
  await Promise.all([model.pinTodo(first!), model.pinTodo(second!)]);
  await quiet();
  const arePinned = () => [first, second, third].map((one) => model.isPinned(model.message(one!.id)!));
  expect(arePinned()).toEqual([true, true, false]);
  const unpinned = model.unpinTodo(model.message(first!.id)!);
  expect(arePinned()).toEqual([false, true, false]);
  await unpinned;
  await quiet();
  expect(arePinned()).toEqual([false, true, false]);
});

it("what somebody else has pinned meanwhile isn't refused, and hides no refusal", async () => {
  const [first, second] = model.messages.filter(({ isService }) => !isService);
  account.refuse("pinChatMessage", "CHAT_NOT_MODIFIED");
  await model.pinTodo(first!);
  expect(account.kept.filter((entry) => entry.startsWith("choice."))).toEqual([]);
  account.refuse("unpinChatMessage");
  const pins = messagePins(account.account.td, model.chatId);
  await expect(pins.choose({ [first!.id]: true, [second!.id]: false })).rejects.toThrow("REFUSED");
});

it("the bar is as Telegram has it when that refuses", async () => {
  const before = pinned();
  account.refuse("pinChatMessage");
  const message = model.messages.findLast(({ isService, id }) => !isService && !before.includes(id))!;
  await expect(model.pinTodo(message)).rejects.toThrow("REFUSED");
  expect(pinned()).toEqual(before);
});
