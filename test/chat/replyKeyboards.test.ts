import { afterEach, expect, it } from "vitest";
import { SimulatedAccount, settled } from "./SimulatedAccount.ts";

let simulated: SimulatedAccount;

afterEach(() => simulated.close());

const labels = (model: { activeReplyKeyboard?: { rows: readonly (readonly { text: string }[])[] } }) =>
  model.activeReplyKeyboard?.rows.flat().map(({ text }) => text) ?? [];

it("has a bot's keyboard from the first moment, and follows it until it is used or taken back", async () => {
  simulated = await SimulatedAccount.start();
  const model = simulated.model("Tram Bot");
  expect(labels(model)).toContain("Old Mill");
  model.onAppear();
  await settled(model, () => model.isInitialLoadDone);
  expect(labels(model)).toContain("Old Mill");
  simulated.tell({ "@type": "updateChatReplyMarkup", chat_id: model.chatId });
  expect(labels(model)).toEqual([]);

  // This one is for a single answer.
  model.sendCommand("/start");
  await settled(model, () => labels(model).length > 0);
  const told = simulated.until((update) => update["@type"] === "updateChatReplyMarkup");
  model.sendKeyboardButtonText("Old Mill");
  expect(labels(model)).toEqual([]);
  await told;
  expect(labels(model)).toEqual([]);
});
