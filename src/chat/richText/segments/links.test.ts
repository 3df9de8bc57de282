import { describe, expect, it } from "vitest";
import { processorTime } from "../../../../test/support/processorTime.ts";
import type { MessageTextEntity } from "../../../records/MessageTextEntity.ts";
import { splitLinks } from "./splitLinks.ts";
import { targetOfText } from "./targetOfText.ts";

describe("links that nobody marked", () => {
  it.each([
    ["see example.org now", ["example.org"]],
    ["@ana_f and mail@ana_f, @abc", ["https://t.me/ana_f"]],
    ["http://a.b/c?d=e, t.me/x", ["http://a.b/c?d=e", "t.me/x"]],
    ["my look: zelk://theme?d=eyJ2_", ["zelk://theme?d=eyJ2_"]],
    ["(see a.example.org/x_(y), or www.example.org).", ["a.example.org/x_(y)", "www.example.org"]],
    ["(as on https://example.org/x_(y)).", ["https://example.org/x_(y)"]],
    ["ana@example.org", []],
    ["3.14 and 12:30", []],
    ["Mr.Smith left.Then it rained, see Example.Org", ["Example.Org"]],
    ["report.pdf, notes.md and song.mp3 are at files.org/notes.md", ["files.org/notes.md"]],
  ])("%s", (text, links) => {
    const parts = splitLinks(text);
    expect(parts.flatMap((part) => (typeof part === "string" ? [] : [part.link]))).toEqual(links);
    expect(parts.map((part) => (typeof part === "string" ? part : part.text)).join("")).toBe(text);
  });

  it("gets through a long line of dots at once", () => {
    const start = processorTime();
    splitLinks(".a".repeat(20_000));
    expect(processorTime() - start).toBeLessThan(500);
  });
});

describe("where a tap leads", () => {
  const text = "Call +46 (70) 174-06 or @ana_f at https://example.org/bread";
  const entity = (type: string, part: string, more = {}): MessageTextEntity => ({
    type: `textEntityType${type}`,
    offset: text.indexOf(part),
    length: part.length,
    ...more,
  });
  it.each([
    ["a telephone", [entity("PhoneNumber", "+46 (70) 174-06")], { link: "tel:+467017406" }],
    ["a user name", [entity("Mention", "@ana_f")], { link: "https://t.me/ana_f" }],
    ["a person", [entity("MentionName", "@ana_f", { userId: 5 })], { userId: 5, name: "@ana_f" }],
    [
      "an address that is bold in part",
      [entity("Url", "https://example.org/bread"), entity("Bold", "bread")],
      { link: "https://example.org/bread" },
    ],
    [
      "a hashtag within a link",
      [entity("TextUrl", "Call", { url: "a.b" }), entity("Hashtag", "Call")],
      undefined,
    ],
    [
      "a part of what reads as an address",
      [entity("TextUrl", "example", { url: "a.b" })],
      { link: "a.b", text: "https://example.org/bread" },
    ],
    ["plain words", [entity("Bold", "Call")], undefined],
  ])("%s", (_, entities, target) => {
    const found = targetOfText(text, entities);
    if (target) expect(found).toMatchObject(target);
    else expect(found).toBeUndefined();
  });
});
