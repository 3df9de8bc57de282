import { expect, it } from "vitest";
import { PreferenceScope } from "../../platform/PreferenceScope.ts";
import { SnapshotPreferences } from "../../platform/Preferences.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { OutboxList } from "./outbox/OutboxList.ts";
import { renewWords } from "./renewWords.ts";
import { unfinishedForm } from "./writing/UnfinishedForm.ts";

const text = (words: string) => ({ content: { "@type": "inputMessageText", text: { text: words } } });

/** An account with what another version stored. */
function accountWith(stored: Readonly<Record<string, object>>): TdAccount {
  const texts = Object.entries(stored).map(([key, value]) => [`account.0.${key}`, JSON.stringify(value)]);
  const preferences = new PreferenceScope(new SnapshotPreferences(Object.fromEntries(texts)), "account.0.");
  const td = { preferences } as TdAccount;
  renewWords(td);
  return td;
}

it("goes on with what a version left that kept edits among the rest", () => {
  const td = accountWith({
    "outbox.7": {
      entries: [
        {
          parts: [{ ...text("Hello"), id: 4, isTakenBack: true }],
          stars: 0,
          date: 20,
          state: "asked",
          after: 3,
        },
        {
          parts: [text("Hallo")],
          stars: 0,
          date: 30,
          state: "waiting",
          edited: { messageId: 2, isCaption: false },
        },
      ],
      arrived: [5],
    },
  });
  const list = new OutboxList(td, 7);
  expect(list.entries).toMatchObject([{ state: "unsure", after: 3, parts: [{ id: 4, takenBackAt: 20 }] }]);
  expect(list.arrived).toEqual([5]);
  expect(list.edits).toMatchObject([
    { ...text("Hallo"), messageId: 2, isCaption: false, known: [], date: 30 },
  ]);
});

it("goes on with what a version left that noted in each entry what had passed it by", () => {
  const sent = { stars: 0, date: 20, state: "asked", after: 3 };
  const edit = { ...text("Hallo"), messageId: 2, isCaption: false, known: [], date: 30 };
  const td = accountWith({
    "outbox.7": {
      entries: [
        { ...sent, parts: [text("One")], passedBy: [5, 6] },
        { ...sent, parts: [text("Two")], passedBy: [6] },
      ],
      edits: [edit],
    },
  });
  const list = new OutboxList(td, 7);
  expect(list.entries).toMatchObject([{ parts: [text("One")] }, { parts: [text("Two")] }]);
  expect([list.arrived, list.edits]).toEqual([[5, 6], [edit]]);
});

it("finds what was half-written where older versions kept it, unless there is something newer", () => {
  const draft = (words: string) => ({
    draft_message: { content: { "@type": "draftMessageContentText", text: { text: words, entities: [] } } },
  });
  const newer = { text: "Newer", entities: [] };
  const td = accountWith({
    "strandedDraft.7/3": { ...draft("Half a text"), base: "Half" },
    "strandedText.7/3": draft("and more"),
    "unsentReplies.7": { 9: "An answer", 10: "Another" },
    "answer.7": { messageId: 9 },
    "unsentPost.0": { text: "Older" },
    "unfinishedForm.post.0": newer,
  });
  const contentOf = (...form: Parameters<typeof unfinishedForm> extends [unknown, ...infer R] ? R : never) =>
    unfinishedForm(td, ...form).content;
  expect(contentOf("message", { chatId: 7, topicId: 3 })).toEqual({
    text: { text: "Half a text\nand more", entities: [] },
    earlier: ["Half"],
  });
  expect(contentOf("comment", { chatId: 7, messageId: 10 })).toEqual({ text: "Another", entities: [] });
  expect(contentOf("answer", { chatId: 7 })).toEqual({ messageId: 9 });
  expect(contentOf("post", { chatId: 0 })).toEqual(newer);
  expect(td.preferences.keys().filter((key) => !key.startsWith("unfinishedForm."))).toEqual([]);
});

it("leaves alone what only a newer version knows, and goes on with the rest", () => {
  const poem = { parts: [{ verses: 4 }], date: 1, state: "rhyming" };
  const stored = {
    "outbox.7": {
      entries: [poem, { parts: [text("Hello")], stars: 0, date: 2, state: "refused" }],
      edits: [],
      arrived: [],
    },
    "unfinishedForm.poll.7": { question: "When?" },
  };
  const td = accountWith(stored);
  const list = new OutboxList(td, 7);
  expect(list.entries).toMatchObject([{ state: "refused" }]);
  list.remove(list.entries[0]!);
  list.changed();
  expect(JSON.parse(td.preferences.getString("outbox.7")!).entries).toEqual([poem]);

  const poll = unfinishedForm(td, "poll", { chatId: 7 });
  expect([poll.content, poll.isWaiting]).toEqual([undefined, false]);
  poll.keep(undefined);
  expect(td.preferences.getString("unfinishedForm.poll.7")).toBe('{"question":"When?"}');
  poll.keep({ heading: "Where?", entries: [] });
  expect(td.preferences.getString("unreadable.unfinishedForm.poll.7")).toBe('{"question":"When?"}');
  expect(poll.content?.heading).toBe("Where?");
});
