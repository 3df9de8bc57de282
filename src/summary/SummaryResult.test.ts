import { expect, it, test } from "vitest";
import { SummaryResult } from "./SummaryResult.ts";

test.each([
  ["Title : A\n1. one\n2) two\n- three\nTODO: none", "A", ["one", "two", "three"], "none", false],
  ["标题：计划\r\n1、一\n待办：打电话", "计划", ["一"], "打电话", true],
  ["* a\n* b\n* c\n* d\n* e\n* f\n#1. no", "", ["a", "b", "c", "d", "e"], "", false],
  ["Titel: Plan\n1. eins\nZu tun: Keine.", "Plan", ["eins"], "Keine.", false],
  ["タイトル：計画\n1. 一\nやること：特になし", "計画", ["一"], "特になし", false],
  ["Just a text", "", [], "", false],
])("parses %j", (raw, title, bullets, todo, hasTodo) => {
  const result = SummaryResult.parse(` ${raw} `);
  expect({ ...result, hasTodo: result.hasTodo }).toEqual({ title, bullets, todo, raw, hasTodo });
});

it("writes itself as plain text", () => {
  const result = new SummaryResult({ bullets: ["a"], todo: "call" });
  expect(result.formatShareText("Team", "F", "24h")).toBe("Team\nTeam · 24h\n\n1. a\n\n→ call\n\nF");
  expect(new SummaryResult({ raw: "text" }).formatShareText("", "", "")).toBe("Summary\n\ntext");
});
