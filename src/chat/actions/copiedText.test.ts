import { expect, it } from "vitest";
import type * as td from "../../../protocol/generated/td.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
import { asTd } from "../../tdlib/testing/asTd.ts";
import { copiedText } from "./copiedText.ts";

const formatted = (text: string) => ({ "@type": "formattedText", text, entities: [] });
const table = "|a|b|\n|---|---|\n|1|2|";
const cell = (text: string) => ({ "@type": "pageBlockTableCell", text: { "@type": "richTextPlain", text } });

it.each<[string, TdObject, string]>([
  [
    "a table within a text",
    { "@type": "messageText", text: formatted(`**Prices**\n${table}`) },
    `**Prices**\n${table}`,
  ],
  [
    "a long post",
    {
      "@type": "messageRichMessage",
      message: {
        "@type": "richMessage",
        blocks: [
          { "@type": "pageBlockParagraph", text: { "@type": "richTextPlain", text: "Prices" } },
          { "@type": "pageBlockTable", cells: [[cell("Tea"), cell("2.50")]] },
          { "@type": "pageBlockMathematicalExpression", expression: "x^2" },
        ],
      },
    },
    "Prices\n\nTea\t2.50\n\nx^2",
  ],
  [
    "a poll",
    {
      "@type": "messagePoll",
      poll: {
        "@type": "poll",
        question: formatted("Where?"),
        options: ["Here", "There"].map((text) => ({ "@type": "pollOption", text: formatted(text) })),
        type: { "@type": "pollTypeRegular" },
      },
    },
    "Where?\nHere\nThere",
  ],
  [
    "a checklist",
    {
      "@type": "messageChecklist",
      list: {
        "@type": "checklist",
        title: formatted("Picnic"),
        tasks: [{ "@type": "checklistTask", id: 1, text: formatted("Lemons") }],
      },
    },
    "Picnic\nLemons",
  ],
  [
    "a contact",
    {
      "@type": "messageContact",
      contact: { "@type": "contact", phone_number: "46701740633", first_name: "Ana" },
    },
    "Ana\n+46 70 174 06 33",
  ],
  ["a file without words", { "@type": "messageDocument", document: { file_name: "a.pdf" } }, ""],
])("all words of %s are copied, in their order", (_, content, text) => {
  const message = TDParse.message(asTd<td.message>({ "@type": "message", id: 1, content }))!;
  expect(copiedText(message).text).toBe(text);
});
