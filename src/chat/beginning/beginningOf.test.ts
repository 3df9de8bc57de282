import { expect, it } from "vitest";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { TDParse } from "../../records/TDParse.ts";
import { asTd } from "../../tdlib/testing/asTd.ts";
import { Allowance } from "./Allowance.ts";
import { beginningOf } from "./beginningOf.ts";

const messageOf = (content: object): ChatMessage => TDParse.message(asTd({ id: 1, content }))!;
const formatted = (text: string, entities: readonly object[] = []) => ({ text, entities });
const textOf = (text: string, entities?: readonly object[]) =>
  messageOf({ "@type": "messageText", text: formatted(text, entities) });

const sentence = "One can read this sentence quickly. ";

it.each([
  ["a text as long as Telegram lets people write", textOf(sentence.repeat(113))],
  ["Chinese with a thousand different letters", textOf(letters(0x4e00, 1000).repeat(4))],
  [
    "as many links as Telegram marks",
    textOf(
      "a link, ".repeat(500),
      Array.from({ length: 100 }, (_, at) => ({
        offset: at * 8,
        length: 6,
        type: { "@type": "textEntityTypeTextUrl", url: "https://a.example" },
      })),
    ),
  ],
  [
    "a checklist of thirty tasks",
    messageOf({
      "@type": "messageChecklist",
      list: {
        title: formatted("To do"),
        tasks: numbers(30).map((id) => ({ id, text: formatted(sentence) })),
      },
    }),
  ],
])("draws all of %s", (_, message) => {
  expect(beginningOf(message, new Allowance())).toBe(message);
});

it("draws a long text to the end of a word, and more with more to spend", () => {
  const message = textOf(sentence.repeat(5000));
  const [less, more] = [1, 2].map((steps) => beginningOf(message, new Allowance(steps)).text);
  expect(less).toMatch(/[\w.]…$/);
  expect(message.text.startsWith(less!.slice(0, -1))).toBe(true);
  expect(more!.length).toBeGreaterThan(1.9 * less!.length);
});

it("leaves out what comes after a text that takes all, and says so", () => {
  const markup = {
    "@type": "replyMarkupInlineKeyboard",
    rows: [[{ text: "Yes", type: { "@type": "inlineKeyboardButtonTypeCallback", data: "" } }]],
  };
  const message = TDParse.message(
    asTd({
      id: 1,
      content: { "@type": "messageText", text: formatted(sentence.repeat(5000)) },
      reply_markup: markup,
    }),
  )!;
  const allowance = new Allowance();
  expect(message.buttonRows).toHaveLength(1);
  expect(beginningOf(message, allowance).buttonRows).toEqual([]);
  expect(allowance.isSpent).toBe(true);
});

it("counts the tasks that aren't drawn, and shows the user's own answer to a long poll", () => {
  const tasks = numbers(3000).map((id) => ({
    id,
    text: formatted("Task"),
    completion_date: id === 2999 ? 1 : 0,
  }));
  const list = messageOf({ "@type": "messageChecklist", list: { title: formatted("To do"), tasks } });
  const { checklist } = beginningOf(list, new Allowance());
  expect(checklist!.tasks.length).toBeLessThan(200);
  expect([...checklist!.tasks, ...checklist!.furtherTasks!]).toEqual(list.checklist!.tasks);

  const options = numbers(3000).map((id) => ({ text: formatted(`Option ${id}`), is_chosen: id === 2998 }));
  const poll = messageOf({ "@type": "messagePoll", poll: { question: formatted("Which?"), options } });
  const drawn = beginningOf(poll, new Allowance()).poll!.options;
  expect(drawn.length).toBeLessThan(200);
  expect(drawn.at(-1)!.text.text).toBe("Option 2998");
});

it("never draws half a formula", () => {
  const formula = `\\sqrt{${"x+".repeat(200)}1}`;
  const expression = { "@type": "richTextMathematicalExpression", expression: formula };
  const texts = numbers(50).map(() => expression);
  const blocks = [
    { "@type": "pageBlockMathematicalExpression", expression: formula },
    { "@type": "pageBlockParagraph", text: { "@type": "richTexts", texts } },
  ];
  const message = messageOf({ "@type": "messageRichMessage", message: { blocks } });
  const { text, textEntities } = beginningOf(message, new Allowance());
  expect(textEntities.length).toBeLessThan(20);
  for (const { offset, length } of textEntities) expect(text.slice(offset, offset + length)).toBe(formula);
});

it("draws the first rows of a long table", () => {
  const rows = numbers(2000).map((row) => `| ${row} | |`);
  const message = textOf(`| A | B |\n|---|---|\n${rows.join("\n")}`);
  const { rows: drawn } = beginningOf(message, new Allowance()).textEntities[0]!;
  expect(message.textEntities[0]!.rows).toHaveLength(2001);
  expect(drawn!.length).toBeGreaterThan(50);
  expect(drawn!.length).toBeLessThan(300);
});

it("covers what it draws of a long spoiler", () => {
  const type = { "@type": "textEntityTypeSpoiler" };
  const message = textOf(sentence.repeat(5000), [{ offset: 10, length: 5000 * sentence.length - 10, type }]);
  const { text, textEntities } = beginningOf(message, new Allowance());
  expect(textEntities).toMatchObject([{ offset: 10, length: text.length - 10 }]);
});

function numbers(count: number): number[] {
  return Array.from({ length: count }, (_, index) => index);
}

function letters(first: number, count: number): string {
  return String.fromCodePoint(...numbers(count).map((index) => first + index));
}
