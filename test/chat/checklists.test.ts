import { afterEach, beforeEach, expect, it } from "vitest";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { quiet, SimulatedAccount, settled } from "./SimulatedAccount.ts";

const chat = "Ana Ferreira";

let account: SimulatedAccount;
let model: ChatViewModel;

const list = (of = model) => of.messages.findLast(({ checklist }) => checklist)!;
const done = (of = model) => list(of).checklist!.tasks.map(({ isCompleted }) => isCompleted);
const tick = (index: number, isDone: boolean) =>
  model.toggleChecklistTask(list(), list().checklist!.tasks[index]!.id, isDone);

beforeEach(async () => {
  account = await SimulatedAccount.start();
  model = await account.open(chat);
  await model.sendChecklist("Balcony", ["Soil", "Seeds"]);
  await settled(model, () => list()?.isSending === false);
});
afterEach(() => account.close());

it.each([1, 2, 3])("a task is as Telegram has it when that refuses %i quick taps", async (taps) => {
  account.refuse("markChecklistTasksAsDone", "PREMIUM_ACCOUNT_REQUIRED");
  const answers = Array.from({ length: taps }, (_, tap) => tick(0, tap % 2 === 0));
  expect(done()).toEqual([taps % 2 === 1, false]);
  const results = await Promise.allSettled(answers);
  expect(results.some(({ status }) => status === "rejected")).toBe(true);
  expect(done()).toEqual([false, false]);
});

it("quick taps end at the last one, in every task", async () => {
  await Promise.all([tick(0, true), tick(1, true), tick(0, false)]);
  await quiet();
  expect(done()).toEqual([false, true]);
  expect(done(await account.open(chat))).toEqual([false, true]);
});

it("what was ticked just before the program ended is ticked in the next run", async () => {
  account.answers.markChecklistTasksAsDone = { takes: 60_000 };
  void tick(1, true);
  await quiet();
  account.close();
  account = await SimulatedAccount.start({}, account);
  model = await account.open(chat);
  expect(done()).toEqual([false, true]);
  await expect.poll(() => account.kept).toEqual([]);
  expect(done(await account.open(chat))).toEqual([false, true]);
});
