/*
 * Runs whole rich messages through `TDParse.message` and checks what comes out of the message: its
 * text, its entities and its custom emoji. Small helpers build the raw objects, and `rich` wraps
 * them in a message, so each test states only the blocks it is about. Offsets and lengths count
 * UTF-16 code units of the final text. `toMatchObject` compares arrays by position and length but
 * looks only at the fields named here, so the order of the entities is part of what is checked.
 */
import { describe, expect, it } from "vitest";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import { asTd } from "../../../tdlib/testing/asTd.ts";
import { ChatMessage } from "../../ChatMessage.ts";
import { TDParse } from "../../TDParse.ts";

const plain = (text: string) => ({ "@type": "richTextPlain", text });
const cell = (text: string) => ({ "@type": "pageBlockTableCell", text: plain(text) });
const paragraph = (text: unknown) => ({ "@type": "pageBlockParagraph", text });
const rich = (...blocks: TdObject[]) =>
  TDParse.message(
    asTd({
      id: 1,
      content: { "@type": "messageRichMessage", message: { "@type": "richMessage", blocks } },
    }),
  )!;

// The offsets add up like this: "Title" takes 0 to 5 and the empty line two more, so "see " starts
// at 7 and "this" at 11. The caption "Prices" starts at 17, and its line break puts the table at
// 24.
it("is one text, in which tables and formulas stand where they were written", () => {
  const message = rich(
    { "@type": "pageBlockTitle", title: plain("Title") },
    paragraph({
      "@type": "richTexts",
      texts: [
        plain("see "),
        { "@type": "richTextBold", text: { "@type": "richTextItalic", text: plain("this") } },
      ],
    }),
    {
      "@type": "pageBlockTable",
      caption: { "@type": "richTextBold", text: plain("Prices") },
      cells: [[{ ...cell("A"), is_header: true }], []],
    },
    { "@type": "pageBlockMathematicalExpression", expression: "x^2" },
    {
      "@type": "pageBlockBlockQuote",
      blocks: [{ "@type": "pageBlockTable", cells: [[cell("B"), cell("C")]] }],
    },
  );
  // The second row of the first table has no cells and leaves no line behind. Top-level blocks
  // have an empty line between them, while the caption and its table have a single break.
  expect(message.text).toBe("Title\n\nsee this\n\nPrices\nA\n\nx^2\n\nB\tC");
  // An entity is added once its text is written, so the inner one comes first: italic before bold,
  // the table before the quote around it. The ranges of the cells count from the start of their
  // table, not of the message. The quote first covers a line break too, and loses it when the end
  // of the text is trimmed.
  expect(message.textEntities).toMatchObject([
    { type: "textEntityTypeBold", offset: 0, length: 5 },
    { type: "textEntityTypeItalic", offset: 11, length: 4 },
    { type: "textEntityTypeBold", offset: 11, length: 4 },
    { type: "textEntityTypeBold", offset: 17, length: 6 },
    { type: "pageBlockTable", offset: 24, length: 1, rows: [[{ start: 0, end: 1, isHeader: true }]] },
    { type: "pageBlockMathematicalExpression", offset: 27, length: 3 },
    { type: "pageBlockTable", offset: 32, length: 3 },
    { type: "textEntityTypeBlockQuote", offset: 32, length: 3 },
  ]);
});

describe("page blocks", () => {
  // These cover the choices for a marker: a label, a ticked box, an open box and a dash for an
  // empty label. The photo has no picture and no caption, so "0. " must still end its own line.
  // The 1 in `is_checked` has to count as true.
  const items = [
    { label: "0.", blocks: [{ "@type": "pageBlockPhoto" }] },
    { label: "1.", blocks: [paragraph(plain("one"))] },
    { has_checkbox: true, is_checked: 1, blocks: [paragraph(plain("done"))] },
    { has_checkbox: true, blocks: [paragraph(plain("open"))] },
    { label: "", blocks: [paragraph(plain("dash"))] },
  ];
  // Blocks inside another block are joined by single line breaks, unlike those at the top level. A
  // blank credit adds no line, an article without title and url is left out, and a message with
  // nothing to show gets the placeholder.
  it.each<[string, TdObject, string]>([
    ["list", { "@type": "pageBlockList", items }, "0. \n1. one\n[x] done\n[ ] open\n- dash"],
    ["pull quote", { "@type": "pageBlockPullQuote", text: plain("so"), credit: plain("me") }, "so\nme"],
    [
      "details",
      {
        "@type": "pageBlockDetails",
        header: plain("more"),
        blocks: [paragraph(plain("a")), paragraph(plain("b"))],
      },
      "more\na\nb",
    ],
    [
      "photo in a cover",
      {
        "@type": "pageBlockCover",
        cover: { "@type": "pageBlockPhoto", caption: { text: plain("us"), credit: plain(" ") } },
      },
      "us",
    ],
    [
      "related articles",
      {
        "@type": "pageBlockRelatedArticles",
        header: plain("Also"),
        articles: [{ title: "T" }, { url: "u" }, {}],
      },
      "Also\n- T\n- u",
    ],
    [
      "video",
      { "@type": "pageBlockVideo", caption: { text: plain("The sea"), credit: plain("") } },
      "[Video]\nThe sea",
    ],
    ["mention without a text", paragraph({ "@type": "richTextMention", username: "zelk" }), "@zelk"],
    ["icon", paragraph({ "@type": "richTextIcon" }), "[Image]"],
    ["only a table", { "@type": "pageBlockTable", cells: [] }, "[Message]"],
  ])("%s", (_name, block, expected) => {
    expect(rich(block).text).toBe(expected);
  });
});

// The emoji takes two UTF-16 code units, so it covers 2 to 4 and the next link starts at 4. Its id
// is too large for an exact number and is therefore expected as a bigint. The empty url of the
// anchor link gives way to "#top".
it("keeps where links, people and custom emoji lead", () => {
  const message = rich(
    paragraph({
      "@type": "richTexts",
      texts: [
        { "@type": "richTextUrl", text: plain("a"), url: "https://example.com" },
        { "@type": "richTextMentionName", text: plain("b"), user_id: 7 },
        { "@type": "richTextCustomEmoji", custom_emoji_id: "5312345678901234567", alternative_text: "🙂" },
        { "@type": "richTextAnchorLink", text: plain("c"), anchor_name: "top", url: "" },
        { "@type": "richTextMention", text: plain("d"), username: "zelk" },
      ],
    }),
  );
  expect(message.textEntities).toMatchObject([
    { type: "textEntityTypeTextUrl", url: "https://example.com", offset: 0, length: 1 },
    { type: "textEntityTypeMentionName", userId: 7, offset: 1 },
    { type: "textEntityTypeCustomEmoji", customEmojiId: 5312345678901234567n, offset: 2, length: 2 },
    { type: "textEntityTypeTextUrl", url: "#top" },
    { type: "textEntityTypeTextUrl", url: expect.stringMatching(/^https:.*\/zelk$/) },
  ]);
  expect(message.customEmoji).toEqual([{ customEmojiId: 5312345678901234567n }]);
});

// Both posts hold the same two sizes, and only the download state of the larger one differs. The
// first expectation proves that this state reaches the parsed message; without it, the second
// could pass on two equal objects.
it("says the same when its picture has been loaded", () => {
  const size = (id: number, is_downloading_completed: boolean) => {
    const photo = { "@type": "file", id, local: { can_be_downloaded: true, is_downloading_completed } };
    return { "@type": "photoSize", width: 700 * id, height: 500 * id, photo };
  };
  const post = (isLoaded: boolean) =>
    rich({ "@type": "pageBlockPhoto", photo: { sizes: [size(1, false), size(2, isLoaded)] } });
  expect(post(true)).not.toEqual(post(false));
  expect(ChatMessage.saysTheSame(post(true), post(false))).toBe(true);
});
