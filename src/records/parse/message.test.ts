import { describe, expect, it } from "vitest";
import type * as td from "../../../protocol/generated/td.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
import { asTd } from "../../tdlib/testing/asTd.ts";
import { ChatMessage } from "../ChatMessage.ts";
import { previewText } from "../previewText.ts";
import { TDParse } from "../TDParse.ts";
import { exampleObject, messageContentTypes } from "./testing/exampleObject.ts";

const textContent = (text: string, entities: TdObject[] = []) =>
  asTd<td.messageText>({ "@type": "messageText", text: { "@type": "formattedText", text, entities } });
const parse = (fields: TdObject) => TDParse.message(asTd({ "@type": "message", id: 1, ...fields }))!;

describe("the text of a message", () => {
  const table = "|a|b|\n|---|---|\n|1|2|";

  it("keeps what was sent beside what is shown", () => {
    const source = `**Prices**\n${table}`;
    const message = parse({ content: textContent(source) });
    expect(message).toMatchObject({ text: "Prices\na\tb\n1\t2", sourceText: source, sourceEntities: [] });
    expect(message.textEntities.map(({ type }) => type)).toEqual(["textEntityTypeBold", "pageBlockTable"]);
    expect(ChatMessage.editableComposerText(message)).toBe(source);
  });

  it("is no markdown when it has entities or a public mention", () => {
    const bold = { offset: "0", length: 1, type: { "@type": "textEntityTypeBold" } };
    expect(parse({ content: textContent("a **b**", [bold]) }).text).toBe("a **b**");
    expect(parse({ content: textContent("@support **b**") }).text).toBe("@support **b**");
  });

  it("doesn't take the name of a file for markdown", () => {
    const content = { "@type": "messageDocument", document: { file_name: "my_new_file.txt" } };
    expect(parse({ content })).toMatchObject({ text: "[File] my_new_file.txt", isPlaceholder: true });
  });

  it("has the caption of a voice note, which is mentioned as such", () => {
    const caption = {
      text: "Listen",
      entities: [{ offset: 0, length: 6, type: { "@type": "textEntityTypeBold" } }],
    };
    const message = parse({ content: { "@type": "messageVoiceNote", caption } });
    expect(message).toMatchObject({ text: "Listen", isPlaceholder: false });
    expect(previewText(message)).toBe("[Voice]");
    expect(ChatMessage.editableComposerText(message)).toBe("Listen");
  });
});

it("skips entities that cover nothing or have no type", () => {
  const type = { "@type": "textEntityTypeCustomEmoji", custom_emoji_id: "5312345678901234567" };
  const entities = [
    { offset: 0, length: 0, type },
    { offset: "1", length: 1, type },
    { offset: 0, length: 1, type: "bold" },
  ];
  expect(parse({ content: textContent("abc", entities) })).toMatchObject({
    textEntities: [{ offset: 1, length: 1, customEmojiId: 5312345678901234567n }],
    customEmoji: [{ customEmojiId: 5312345678901234567n }],
  });
});

it("reads sender, reply, forward, states and counters", () => {
  const message = parse({
    chat_id: -100,
    sender_id: { "@type": "messageSenderChat", chat_id: -5 },
    sender_tag: " ",
    author_signature: " Ann ",
    media_album_id: "13000000000000000001",
    edit_date: 3,
    sending_state: { "@type": "messageSendingStatePending" },
    reply_to: { "@type": "messageReplyToMessage", message_id: 9 },
    forward_info: { origin: { "@type": "messageOriginChannel", chat_id: -7, author_signature: "" } },
    interaction_info: {
      view_count: 4,
      reply_info: { reply_count: 2, last_message_id: 8 },
      reactions: {
        reactions: [
          { type: { "@type": "reactionTypeEmoji", emoji: "👍" }, total_count: 3, is_chosen: true },
          { type: { "@type": "reactionTypePaid" }, total_count: 1 },
        ],
      },
    },
  });
  expect(message).toMatchObject({
    text: "[Message]",
    senderId: -5,
    senderTitle: "Ann",
    mediaAlbumId: 13000000000000000001n,
    isEdited: true,
    isSending: true,
    replyToMessageId: 9,
    forwardFromChatId: -7,
    forwardSenderName: undefined,
    viewCount: 4,
    hasCommentThread: true,
    commentCount: 2,
    lastCommentMessageId: 8,
    reactions: [
      { emoji: "👍", customEmojiId: 0n, count: 3, isChosen: true },
      { emoji: "⭐", isPaid: true, count: 1 },
    ],
  });
});

it.each([
  ["of the same chat", { message_id: 9 }, undefined],
  [
    "of which a part was chosen",
    { message_id: 9, quote: { text: { text: "only this" } } },
    { text: "only this" },
  ],
  [
    "of another chat",
    {
      origin: { "@type": "messageOriginUser", sender_user_id: 7 },
      origin_send_date: 500,
      content: { "@type": "messagePhoto", caption: { text: "A lake" } },
    },
    { text: "A lake", date: 500, senderId: 7 },
  ],
])("reads what is told of an answered message %s", (_, reply_to, quote) => {
  const message = parse({ reply_to: { "@type": "messageReplyToMessage", ...reply_to } });
  expect(message.replyToQuote).toEqual(quote);
});

it("names the users of a service message", () => {
  const ids = (type: string, fields: TdObject, user_id = 5) =>
    parse({ sender_id: { "@type": "messageSenderUser", user_id }, content: { "@type": type, ...fields } })
      .serviceUserIds;
  expect(ids("messageChatAddMembers", { member_user_ids: [1, "2", null] })).toEqual([1, 2]);
  expect(ids("messageChatJoinByLink", {})).toEqual([5]);
  expect(ids("messageChatJoinByLink", {}, -5)).toEqual([]);
  expect(ids("messageChatDeleteMember", { user_id: 6 })).toEqual([6]);
});

describe("keyboards", () => {
  const button = (text: string, type: TdObject = {}) => ({ text, type });

  it("leave out buttons without a label and rows without buttons", () => {
    const rows = [
      [button("  ")],
      7,
      [button(" Go ", { "@type": "inlineKeyboardButtonTypeUrl", url: "u" }), null],
    ];
    expect(parse({ reply_markup: { "@type": "replyMarkupInlineKeyboard", rows } }).buttonRows).toMatchObject([
      [{ text: "Go", type: "inlineKeyboardButtonTypeUrl", url: "u", isKeyboardButton: false }],
    ]);
  });

  it("replace one another", () => {
    const shown = parse({
      reply_markup: {
        "@type": "replyMarkupShowKeyboard",
        rows: [[button("A")]],
        one_time: true,
        is_personal: true,
      },
    });
    expect(shown.replyKeyboard).toMatchObject({
      isOneTime: true,
      rows: [[{ text: "A", isKeyboardButton: true }]],
    });
    const removed = TDParse.applyReplyMarkup(shown, asTd({ "@type": "replyMarkupRemoveKeyboard" }));
    expect(removed).toMatchObject({ replyKeyboard: undefined, removesReplyKeyboard: true });
  });
});

describe("changes", () => {
  it("new interaction info keeps a comment thread and drops old reactions", () => {
    const old = ChatMessage.create({
      id: 1,
      hasCommentThread: true,
      commentCount: 3,
      viewCount: 1,
      reactions: [{ emoji: "👍", customEmojiId: 0n, count: 1, isChosen: false }],
    });
    expect(TDParse.applyInteractionInfo(old, undefined)).toBe(old);
    expect(TDParse.applyInteractionInfo(old, asTd({ view_count: 7 }))).toEqual({
      ...old,
      viewCount: 7,
      reactions: [],
    });
  });

  it("new content replaces all of the old one and nothing else", () => {
    const photo = { "@type": "messagePhoto", photo: { sizes: [{ photo: { id: 3 }, width: 1, height: 1 }] } };
    const old = { ...parse({ content: photo }), senderName: "Ann", translationText: "neu" };
    const edited = TDParse.applyContent(old, textContent("new"));
    expect(edited).toEqual({ ...parse({ content: textContent("new") }), senderName: "Ann" });
  });
});

describe("broken objects", () => {
  const odd: unknown[] = [
    null,
    undefined,
    5,
    Number.NaN,
    "x",
    true,
    [],
    [null, 5, "x", [[]]],
    {},
    { "@type": 5 },
  ];

  /** Every copy of the object in which one field, at any depth, holds something odd. */
  function* spoilt(value: unknown): Generator<unknown> {
    if (typeof value !== "object" || value === null) return;
    for (const [key, field] of Object.entries(value)) {
      const replaced = (next: unknown) =>
        Array.isArray(value) ? value.with(Number(key), next) : { ...value, [key]: next };
      for (const next of odd) yield replaced(next);
      for (const next of spoilt(field)) yield replaced(next);
    }
  }

  it.each(["messageText", "messageRichMessage", "messagePhoto", "messageDocument", "messageChecklist"])(
    "%s never costs the page",
    (type) => {
      const good = { id: 2, content: textContent("fine") };
      const message = {
        id: 1,
        sender_id: exampleObject("messageSenderUser"),
        reply_markup: exampleObject("replyMarkupInlineKeyboard"),
        interaction_info: exampleObject("messageInteractionInfo"),
        content: exampleObject(type),
      };
      for (const bad of spoilt(message)) {
        const page = TDParse.messages(asTd({ messages: [bad, good] }));
        expect(page.at(-1)?.text).toBe("fine");
      }
    },
  );

  it("every content survives with each field odd", () => {
    for (const type of messageContentTypes) {
      const content = exampleObject(type);
      for (const key of Object.keys(content)) {
        for (const value of odd)
          expect(typeof parse({ content: { ...content, [key]: value } }).text).toBe("string");
      }
    }
  });

  it("nests without end", () => {
    let text: TdObject = { "@type": "richTextPlain", text: "deep" };
    let block: TdObject = { "@type": "pageBlockParagraph", text: "x" };
    for (let depth = 0; depth < 50_000; depth++) {
      text = { "@type": "richTextBold", text };
      block = { "@type": "pageBlockDetails", blocks: [block] };
    }
    const blocks = [{ "@type": "pageBlockParagraph", text }, block];
    expect(parse({ content: { "@type": "messageRichMessage", message: { blocks } } }).text).toBe("[Message]");
    expect(parse({ content: { "@type": "messageOfTomorrow", text, block } }).text).toBe("[Message]");
  });

  it("without an id there is no message", () => {
    expect(TDParse.message(asTd({ content: textContent("x") }))).toBeUndefined();
  });
});
