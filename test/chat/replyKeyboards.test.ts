import { afterEach, expect, it } from "vitest";
import type { message, replyMarkupShowKeyboard } from "../../protocol/generated/td.ts";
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

  const chat_id = model.chatId;
  const setter = model.messages.find(({ replyKeyboard }) => replyKeyboard)!;
  const message = (await simulated.account.td.ask({
    "@type": "getMessage",
    chat_id,
    message_id: setter.id,
  })) as message;
  const reply_markup = { ...(message.reply_markup as replyMarkupShowKeyboard), one_time: true };
  const tell = (change: object) => simulated.tell({ "@type": "updateChatReplyMarkup", chat_id, ...change });
  tell({});
  expect(labels(model)).toEqual([]);
  tell({ reply_markup_message: { ...message, reply_markup } });
  expect(labels(model)).toContain("Old Mill");
  model.sendKeyboardButtonText("Old Mill");
  expect(labels(model)).toEqual([]);
  expect(simulated.sent("deleteChatReplyMarkup")).toMatchObject([{ chat_id, message_id: setter.id }]);
});
