/*
 * Measures how quickly `TDParse` turns library messages into records. Whole pages mix eight shapes
 * of message, and single texts of 4096 characters repeat one piece of markup, where a parser that
 * searches ahead at every marker would slow down most. All input is built before the clock starts,
 * and `medianTime` does the timing for both. The helpers below build messages in layers: a kind of
 * content, put into a common envelope.
 */
import { TDParse } from "../../src/records/TDParse.ts";
import type { TdObject } from "../../src/tdlib/TdObject.ts";
import { asTd } from "../../src/tdlib/testing/asTd.ts";
import { format, type Result } from "./Result.ts";

const longText = 4096;
const sentence = "A plain sentence without any markup at all. ";

const texts = [
  ["plain text", sentence],
  ["stars", "*"],
  ["stars and letters", "*a"],
  ["underscores", "_"],
  ["tildes", "~"],
  ["backticks", "`"],
  ["all markers", "*_~`"],
  ["markers and blanks", "** ` _ "],
  ["bars", "|"],
  ["bars and blanks", "| "],
  ["lines of bars", "|||\n"],
  ["headers without rows", "|a|b|\n|---|---|\n\n"],
  ["separators", "|---|---|\n"],
  ["tables", "|a|b|\n|---|---|\n|1|2|\n\n"],
  ["at signs", "@"],
] as const;

/** Mixed pages, and long texts made of nothing but markup. */
export default async function parse(): Promise<Result[]> {
  const results: Result[] = [];
  for (const size of [100, 1000]) {
    const page = { messages: Array.from({ length: size }, (_, index) => mixedMessage(index)) };
    const milliseconds = medianTime(() => TDParse.messages(asTd(page)));
    // Milliseconds for a page become a rate: 100 messages in 2 ms are 50,000 a second.
    const rate = format((size / milliseconds) * 1000, "messages/s");
    results.push({ what: `page of ${size}`, value: `${milliseconds.toFixed(3)} ms, ${rate}` });
  }
  for (const [name, unit] of texts) {
    // Repeats past the length and cuts the rest. The plain sentence has 44 characters, so 94
    // copies make 4136, cut to 4096; the last copy may end in the middle of its markup.
    const text = unit.repeat(Math.ceil(longText / unit.length)).slice(0, longText);
    const microseconds = medianTime(() => TDParse.message(asTd(textMessage(0, text)))) * 1000;
    results.push({ what: `4,096 characters of ${name}`, value: `${microseconds.toFixed(1)} µs` });
  }
  return results;
}

/** Milliseconds for one run, the median of many rounds. */
function medianTime(run: () => unknown): number {
  const times: number[] = [];
  // Samples for 600 ms however quick the work is. A slow run still yields one sample, as the time
  // is looked at only between samples.
  const end = performance.now() + 600;
  while (performance.now() < end) {
    const start = performance.now();
    // Ten runs share one reading of the clock, so its coarse steps weigh less on very short ones.
    for (let round = 0; round < 10; round++) run();
    times.push((performance.now() - start) / 10);
  }
  // The median leaves out slow first runs and pauses that would pull an average up. Of 5 samples
  // it takes the third; of 4, the upper of the middle two.
  return times.sort((a, b) => a - b)[times.length >> 1]!;
}

function mixedMessage(index: number): TdObject {
  // Shapes repeat every eight messages. A page of 100 has 13 each of remainders 0 to 3 and 12 each
  // of the others.
  switch (index % 8) {
    case 0:
      return withContent(index, photoContent(index, "A caption"), { media_album_id: "0" });
    case 1:
    case 2:
      // Two neighbours share an album, and so do the pairs further on, with other messages in
      // between. The id is a string because a number can't hold it exactly.
      return withContent(index, photoContent(index, ""), { media_album_id: "13000000000000000001" });
    case 3:
      return withContent(index, richContent());
    case 4:
      // The table is written as plain characters without entities, so finding it is left to the
      // parser.
      return textMessage(index, "Prices:\n| Thing | Price |\n|---|---|\n| Tea | 2 |\n| Cake | 4 |");
    case 5:
      return withContent(index, { "@type": "messageChatAddMembers", member_user_ids: [1, 2] });
    case 6:
      return textMessage(index, `See **this** and \`that\`. ${sentence}`);
    default:
      // The one text here that brings an entity: offset 2 and length 5 cover the word "plain".
      return textMessage(index, sentence.repeat(3), [
        { "@type": "textEntity", offset: 2, length: 5, type: { "@type": "textEntityTypeBold" } },
      ]);
  }
}

/**
 * `fields` is spread last, so it can add to the envelope or replace parts of it. Ids rise with the
 * index and don't repeat: index 2 gets 3 × 1,048,576 = 3,145,728. Senders differ from message to
 * message too.
 */
function withContent(index: number, content: TdObject, fields: TdObject = {}): TdObject {
  return {
    "@type": "message",
    id: (index + 1) * 1_048_576,
    chat_id: -1_001_234_567_890,
    sender_id: { "@type": "messageSenderUser", user_id: 5_000_000 + index },
    is_outgoing: false,
    date: 1_750_000_000 + index,
    interaction_info: {
      "@type": "messageInteractionInfo",
      view_count: index,
      reactions: {
        reactions: [
          { type: { "@type": "reactionTypeEmoji", emoji: "👍" }, total_count: 2, is_chosen: false },
        ],
      },
    },
    content,
    ...fields,
  };
}

function textMessage(index: number, text: string, entities: TdObject[] = []): TdObject {
  return withContent(index, { "@type": "messageText", text: { "@type": "formattedText", text, entities } });
}

function photoContent(index: number, caption: string): TdObject {
  // Four sizes take four file ids out of ten kept for each message: index 7 has 70 to 73, so no
  // two photos share a file.
  const sizes = [90, 320, 800, 1280].map((side, number) => ({
    "@type": "photoSize",
    photo: { "@type": "file", id: index * 10 + number },
    width: side,
    height: side,
  }));
  // Each photo carries 640 characters of preview data, so that a page has some bulk to pass along.
  const minithumbnail = { "@type": "minithumbnail", width: 40, height: 40, data: "/9j/4AAQ".repeat(80) };
  return {
    "@type": "messagePhoto",
    photo: { "@type": "photo", minithumbnail, sizes },
    caption: { "@type": "formattedText", text: caption, entities: [] },
  };
}

/**
 * Nests text in several depths: a bare title, a paragraph joined from plain and bold parts, and a
 * table of two rows by two cells, none of them a header.
 */
function richContent(): TdObject {
  const plain = (text: string) => ({ "@type": "richTextPlain", text });
  const cell = (text: string) => ({ "@type": "pageBlockTableCell", text: plain(text), is_header: false });
  const blocks = [
    { "@type": "pageBlockTitle", title: plain("Title") },
    {
      "@type": "pageBlockParagraph",
      text: {
        "@type": "richTexts",
        texts: [plain(sentence), { "@type": "richTextBold", text: plain("bold") }],
      },
    },
    {
      "@type": "pageBlockTable",
      cells: [
        [cell("a"), cell("b")],
        [cell("1"), cell("2")],
      ],
    },
  ];
  return { "@type": "messageRichMessage", message: { "@type": "richMessage", blocks } };
}
