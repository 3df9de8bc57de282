import { afterEach, beforeEach, expect, it } from "vitest";
import type { World } from "../../simulator/state/World.ts";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { SimulatedAccount, settled } from "./SimulatedAccount.ts";

const chat = "Oscar Nyström";

const worlds = new Map<number, World>();
let account: SimulatedAccount;
let model: ChatViewModel;
let id: number;

beforeEach(async () => {
  account = await SimulatedAccount.start({ worlds });
  model = await account.open(chat);
  id = model.messages.findLast(({ reactions, isService }) => reactions.length === 0 && !isService)!.id;
});
afterEach(() => {
  account.close();
  worlds.clear();
});

const shown = () =>
  model.message(id)!.reactions.map(({ emoji, count, isChosen }) => `${emoji} ${count}${isChosen ? "!" : ""}`);
const toggle = (index = 0) => model.toggleReaction(model.message(id)!, model.message(id)!.reactions[index]!);

it("a reaction shows at once, also without a line, and is sent by the next run", async () => {
  await account.client.query({ "@type": "setNetworkType", type: { "@type": "networkTypeNone" } });
  void model.addReaction(id, "👍");
  void model.addReaction(id, "❤️");
  // Without Premium there is only one.
  expect(shown()).toEqual(["❤️ 1!"]);
  void toggle();
  expect(shown()).toEqual([]);
  void model.addReaction(id, "❤️");
  account.close();
  account = await SimulatedAccount.start({ worlds }, account);
  model = await account.open(chat);
  expect(shown()).toEqual([expect.stringMatching(/^❤️? 1!$/)]);
  await expect.poll(() => account.kept.filter((entry) => entry.startsWith("choice."))).toEqual([]);
  expect(account.sent("addMessageReaction")).toMatchObject([{ reaction_type: { emoji: "❤" } }]);
  await expect.poll(shown).toEqual(["❤ 1!"]);
});

it("a refused one goes, and takes nothing along that others gave", async () => {
  await model.addReaction(id, "👍");
  account.refuse("removeMessageReaction");
  await expect(toggle()).rejects.toThrow("REFUSED");
  expect(shown()).toEqual(["👍 1!"]);
  account.allow("removeMessageReaction");
  account.refuse("addMessageReaction");
  await expect(model.addReaction(id, "🔥")).rejects.toThrow("REFUSED");
  expect(shown()).toEqual(["👍 1!"]);
});

const poll = () => model.messages.find((message) => message.poll?.canVote && !message.poll.isClosed)!;
const list = () => model.messages.find(({ checklist }) => checklist)!;

it.each([
  ["addMessageReaction", () => model.addReaction(id, "👍")],
  ["removeMessageReaction", () => toggle()],
  ["setPollAnswer", () => model.vote(poll().id, [poll().poll!.options[0]!.id])],
  ["markChecklistTasksAsDone", () => model.toggleChecklistTask(list(), 1, true)],
] as const)("what TDLib gave up on has failed only if Telegram doesn't have it: %s", async (request, act) => {
  if (request === "removeMessageReaction") await model.addReaction(id, "👍");
  if (request === "setPollAnswer") model = await account.open("Scrapbook");
  if (request === "markChecklistTasksAsDone") {
    await model.sendChecklist("Balcony", ["Soil", "Seeds"]);
    await settled(model, () => list()?.isSending === false);
  }
  const rule = { refused: 1, error: "429 Too Many Requests: retry after 32" };
  account.answers[request] = rule;
  await expect(act()).rejects.toThrow("retry after 32");
  account.answers[request] = { ...rule, done: 1 };
  await act();
});
