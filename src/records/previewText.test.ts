import { expect, it } from "vitest";
import type { MessageContent } from "../../protocol/generated/td.ts";
import { asTd } from "../tdlib/testing/asTd.ts";
import { TDParse } from "./TDParse.ts";

const spoiler = (offset: number, length: number) => ({
  offset,
  length,
  type: { "@type": "textEntityTypeSpoiler" },
});

it.each([
  ["messageText", "text", "He\n did it", [spoiler(0, 2)], "••• did it"],
  ["messageText", "text", "Ana did it", [spoiler(1, 1), spoiler(0, 7)], "••• it"],
  ["messagePhoto", "caption", "It was **Ana**", [spoiler(7, 7)], "It was •••"],
  ["messageText", "text", "It was **Ana**", [], "It was Ana"],
  ["messageText", "text", "| A | B |\n|---|---|\n| 1 | 2 |", [], "| A | B | |---|---| | 1 | 2 |"],
])("mentions a %s with the %s %j", (type, field, text, entities, expected) => {
  const content = asTd<MessageContent>({
    "@type": type,
    [field]: { "@type": "formattedText", text, entities },
  });
  expect(TDParse.messageText(content)).toBe(expected);
});
