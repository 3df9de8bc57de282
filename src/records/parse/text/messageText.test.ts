/*
 * Checks the one-line words that stand for message contents, reached through TDParse as callers
 * would. Each listed content type is tried with an example object, first under its own type and
 * then under an unknown one, to see that ids, type names and unfilled templates don't leak. Fixed
 * cases then pin exact wordings, and the last tests cover channel posts, durations and drafts.
 */
import { describe, expect, it } from "vitest";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import { asTd } from "../../../tdlib/testing/asTd.ts";
import { TDParse } from "../../TDParse.ts";
import {
  exampleBytes,
  exampleId,
  exampleNumber,
  exampleObject,
  messageContentTypes,
} from "../testing/exampleObject.ts";

const textOf = (content: TdObject) => TDParse.messageText(asTd(content));

describe.each(messageContentTypes)("%s previews as words for people", (type) => {
  const content = exampleObject(type);

  it("by its kind", () => {
    const text = textOf(content);
    expectWords(text);
    // This is the label for contents of no known kind, so a listed type that gets it has no words
    // of its own.
    expect(text).not.toBe("[Message]");
    // Prices, durations, scores and distances are numbers to be read.
    if (!/Price|AutoDelete|Score|Proximity/.test(type)) expect(text).not.toContain(String(exampleNumber));
  });

  it("if the program didn't know the kind", () => {
    // The fields stay as they were and only the type changes, so the search for nested words runs
    // over realistic data. The general label is allowed here.
    expectWords(textOf({ ...content, "@type": "messageOfTomorrow" }));
  });
});

function expectWords(text: string): void {
  expect(text).not.toBe("");
  // A currency code, a type name such as "messagePhoto" or a brace left from a template would show
  // that raw data got through.
  expect(text).not.toMatch(/USD|message[A-Z]|\{/);
  expect(text).not.toContain(exampleId);
  expect(text).not.toContain(exampleBytes);
}

describe("contents the program doesn't know", () => {
  // The title "first" wins over the earlier "later" because the usual text fields are searched
  // before the others. Ids, long numbers and currency codes are passed over, which leaves the
  // general label.
  it.each<[string, TdObject, string]>([
    ["a nested caption", { new_thing: { caption: { "@type": "formattedText", text: " Hi " } } }, "Hi"],
    ["a caption before other words", { note: "later", inner: {}, title: "first" }, "first"],
    ["only type names", { inner: { "@type": "messageInner" }, kind: "messageOther" }, "[Message]"],
    [
      "only ids and codes",
      { gift_id: "77", a: "5312345678901234567", currency: "EUR", b: "EUR" },
      "[Message]",
    ],
    ["words in another script", { note: "дом" }, "дом"],
  ])("%s", (_name, fields, expected) => {
    expect(textOf({ "@type": "messageOfTomorrow", ...fields })).toBe(expected);
  });
});

// The objects hold just the fields that matter to a case. A photo's caption replaces its label and
// an empty one doesn't, while a voice note keeps "[Voice]" even with a caption. 604800 seconds are
// 7 times 86400, hence "7 days"; 5400 isn't a whole number of hours, hence "90 minutes".
it.each<[string, TdObject, string]>([
  ["messagePhoto", { caption: { text: "Us" } }, "Us"],
  ["messagePhoto", { caption: { text: "" } }, "[Image]"],
  ["messageVoiceNote", { caption: { text: "Listen" } }, "[Voice]"],
  ["messageDocument", { document: { file_name: "a.txt" } }, "[File] a.txt"],
  ["messageDocument", { document: { file_name: "" } }, "[File]"],
  ["messageSticker", { sticker: { emoji: "🙂" } }, "[Sticker 🙂]"],
  ["messageAnimatedEmoji", { emoji: "🙂", animated_emoji: {} }, "🙂"],
  ["messageCall", { is_video: false }, "[Voice Call]"],
  ["messageExpiredPhoto", {}, "[Expired photo]"],
  ["messageCustomServiceAction", { text: "Ana won the game" }, "Ana won the game"],
  ["messageForumTopicIsClosedToggled", { is_closed: true }, "Closed the topic"],
  ["messageForumTopicIsClosedToggled", { is_closed: false }, "Reopened the topic"],
  ["messageGameScore", { game_id: "5", score: 12 }, "Scored 12 in the game"],
  ["messagePollOptionAdded", { text: { text: "Tea" } }, "Added an option to a poll: Tea"],
  [
    "messageDirectMessagePriceChanged",
    { is_enabled: false, paid_message_star_count: 0 },
    "Paid messages turned off",
  ],
  ["messagePaidMessagePriceChanged", { paid_message_star_count: 5 }, "Message price changed to 5 Stars"],
  ["messageChatSetMessageAutoDeleteTime", { message_auto_delete_time: 0 }, "Auto-delete messages turned off"],
  [
    "messageChatSetMessageAutoDeleteTime",
    { message_auto_delete_time: 604800 },
    "Auto-delete messages set to 7 days",
  ],
  [
    "messageChatSetMessageAutoDeleteTime",
    { message_auto_delete_time: 5400 },
    "Auto-delete messages set to 90 minutes",
  ],
])("%s with %j", (type, fields, expected) => {
  expect(textOf({ "@type": type, ...fields })).toBe(expected);
});

it("a channel's news call it a channel, in its messages and in the chat list", () => {
  // One message goes through both parsers, so the mark of a channel post has to reach the wording
  // on either path.
  const last_message = {
    "@type": "message",
    id: 1,
    is_channel_post: true,
    content: { "@type": "messageChatChangePhoto" },
  };
  expect(TDParse.message(asTd(last_message))!.text).toBe("Channel photo updated");
  expect(TDParse.chat(asTd({ id: 7, last_message }))!.lastMessageText).toBe("Channel photo updated");
});

// A single day has a wording of its own, and 90 stays in seconds because it isn't a whole number
// of minutes.
it.each([
  [0, "Off"],
  [86400, "1 day"],
  [7200, "2 hours"],
  [90, "90 seconds"],
])("a duration of %d s", (seconds, expected) => {
  expect(TDParse.formatDuration(seconds)).toBe(expected);
});

it("reads the text of a draft that has one", () => {
  const text = { "@type": "formattedText", text: "Hello" };
  const draft = (content: TdObject) => TDParse.draftText(asTd({ content }));
  expect(draft({ "@type": "draftMessageContentText", text })).toBe("Hello");
  // A draft without text gives an empty string, not undefined.
  expect(draft({ "@type": "draftMessageContentVoiceNote" })).toBe("");
});
