import { textOf } from "./worstObject.ts";

const formatted = (text: string, entities: readonly object[] = []) => ({
  "@type": "formattedText",
  text,
  entities,
});
const message = (text: string, entities?: readonly object[]) => ({
  "@type": "messageText",
  text: formatted(text, entities),
});
const many = <T>(count: number, make: (index: number) => T) =>
  Array.from({ length: count }, (_, index) => make(index));

/** A text of short words, each with the same formatting. */
const marked = (type: string, more: object = {}) =>
  message(
    textOf("ab\n"),
    many(1300, (index) => ({
      "@type": "textEntity",
      offset: 3 * index,
      length: 2,
      type: { "@type": type, ...more },
    })),
  );

const page = (blocks: readonly object[]) => ({
  "@type": "messageRichMessage",
  message: { "@type": "richMessage", blocks, is_rtl: false, is_full: true },
});
const formula = (expression: string) => ({ "@type": "pageBlockMathematicalExpression", expression });

/** Each of them held up the program for seconds, or for minutes. */
export const heavyContents: Readonly<Record<string, object>> = {
  "a table of two thousand columns": message(`${textOf("|a", 2800)}|\n|---|---|\n${"|||\n".repeat(300)}`),
  "a matrix of thirty thousand cells": page([formula(`\\begin{matrix}${textOf("&", 30_000)}\\end{matrix}`)]),
  "a formula that repeats itself": page([
    formula(
      `\\def\\a{xxxxxxxxxx}\\def\\b{${"\\a".repeat(10)}}\\def\\c{${"\\b".repeat(10)}}${"\\c".repeat(60)}`,
    ),
  ]),
  "two thousand formulas": page(many(2000, () => formula("x^2"))),
  "a thousand pieces of code": marked("textEntityTypePreCode", { language: "js" }),
  "a long post": message(textOf("A long story. ", 3_000_000)),
  "a list of three thousand tasks": {
    "@type": "messageChecklist",
    list: {
      "@type": "checklist",
      title: formatted("To do"),
      tasks: many(3000, (id) => ({
        "@type": "checklistTask",
        id,
        text: formatted("Task"),
        completion_date: 0,
      })),
      others_can_add_tasks: false,
      can_add_tasks: false,
      others_can_mark_tasks_as_done: true,
      can_mark_tasks_as_done: true,
    },
  },
};
