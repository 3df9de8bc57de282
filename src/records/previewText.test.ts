/*
 * Checks the one-line words for a mentioned message through TDParse.messageText: dates written
 * out, spoilers covered, Markdown marks and table bars gone.
 */
import { expect, it } from "vitest";
import type { MessageContent } from "../../protocol/generated/td.ts";
import { asTd } from "../tdlib/testing/asTd.ts";
import { TDParse } from "./TDParse.ts";

const spoiler = (offset: number, length: number) => ({
  offset,
  length,
  type: { "@type": "textEntityTypeSpoiler" },
});

/**
 * The moment is midnight UTC at the start of January 1, 2028, the date that the expected text
 * spells out.
 */
const time = (offset: number, length: number) => ({
  offset,
  length,
  type: {
    "@type": "textEntityTypeDateTime",
    unix_time: 1_830_297_600,
    formatting_type: {
      "@type": "dateTimeFormattingTypeAbsolute",
      date_precision: { "@type": "dateTimePartPrecisionLong" },
      time_precision: { "@type": "dateTimePartPrecisionNone" },
    },
  },
});

// Offsets refer to the raw text. In the first row the date grows from 3 to 15 letters, so the
// spoiler on "yes" has to move 12 places, from 8 to 20, to cover the right word.
it.each([
  [
    "messageText",
    "text",
    "On 1/1, yes, on 1/1!",
    [time(3, 3), spoiler(8, 3), time(16, 3)],
    "On January 1, 2028, •••, on January 1, 2028!",
  ],
  ["messageText", "text", "He\n did it", [spoiler(0, 2)], "••• did it"],
  ["messageText", "text", "Ana did it", [spoiler(1, 1), spoiler(0, 7)], "••• it"],
  ["messagePhoto", "caption", "It was **Ana**", [spoiler(7, 7)], "It was •••"],
  ["messageText", "text", "It was **Ana**", [], "It was Ana"],
  ["messageText", "text", "| A | B |\n|---|---|\n| 1 | 2 |", [], "A B 1 2"],
])("mentions a %s with the %s %j", (type, field, text, entities, expected) => {
  const content = asTd<MessageContent>({
    "@type": type,
    [field]: { "@type": "formattedText", text, entities },
  });
  expect(TDParse.messageText(content)).toBe(expected);
});
