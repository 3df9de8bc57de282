import { expect, it } from "vitest";
import { restingBox } from "../support/restingBox.ts";
import { openProgram } from "./openProgram.ts";
import type { Program } from "./programPage.tsx";

declare const program: Program;

const word = "Wirtschaftsprüfungsgesellschaftsangestelltenvertretung";
const choices = [`${word}A`, `${word}B`];

const text = (words: string) => ({ "@type": "formattedText", text: words });
const poll = {
  "@type": "poll",
  question: text("Who?"),
  options: choices.map((answer, index) => ({ "@type": "pollOption", id: `${index}`, text: text(answer) })),
  type: { "@type": "pollTypeRegular" },
};
const callback = { "@type": "inlineKeyboardButtonTypeCallback", data: "" };
const buttons = choices.map((text) => ({ "@type": "inlineKeyboardButton", text, type: callback }));

it.each([
  ["answers of a poll", { content: { "@type": "messagePoll", poll } }],
  [
    "a bot's buttons",
    {
      content: { "@type": "messageText", text: text("Who?") },
      reply_markup: { "@type": "replyMarkupInlineKeyboard", rows: [buttons] },
    },
  ],
])("%s that differ only in their end can be told apart", async (_, told) => {
  const page = await openProgram();
  await page.getByRole("option").filter({ hasText: "Oscar Nyström" }).click();
  await restingBox(page.locator("[data-bubble-row]", { hasText: "And walk them in at home" }));
  await page.evaluate(async (told) => {
    const { td } = program.models!.openAccounts.active!;
    const { id: chat_id } = await td.query({ "@type": "searchPublicChat", username: "oscarn" });
    const sender_id = { "@type": "messageSenderUser", user_id: chat_id };
    const message = { "@type": "message", id: 2 ** 40, chat_id, sender_id, date: Date.now() / 1000, ...told };
    program.tell({ "@type": "updateNewMessage", message });
  }, told);
  for (const choice of choices) {
    const button = page.getByRole("button", { name: choice });
    await restingBox(button);
    const seesEnd = await button.evaluate((button) => {
      const end = document.createRange();
      const texts = document.createTreeWalker(button, NodeFilter.SHOW_TEXT);
      let last = texts.nextNode()!;
      for (let next = texts.nextNode(); next; next = texts.nextNode()) last = next;
      end.setStart(last, last.textContent!.length - 1);
      end.setEnd(last, last.textContent!.length);
      const { x, y, width, height } = end.getBoundingClientRect();
      return button.contains(document.elementFromPoint(x + width / 2, y + height / 2));
    });
    expect(seesEnd).toBe(true);
  }
});
