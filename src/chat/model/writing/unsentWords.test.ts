import { expect, test } from "vitest";
import { startTestClient } from "../../../tdlib/testing/startTestClient.ts";
import { outboxMemory } from "../outbox/outboxMemory.ts";
import { contents } from "../sending/contents.ts";
import { unfinishedForm } from "./UnfinishedForm.ts";
import { unsentWords } from "./unsentWords.ts";

const composed = (text: string) => ({ text, entities: [] });
const secretChat = -1_999_999_999_993;

test("finds all words that are only here, in what was sent and in what was begun", async () => {
  const td = (await startTestClient()).client.activeAccount;
  const photo = { kind: "photo", path: "/a.jpg", isPlainFile: false } as const;
  const parts = [
    contents.media(photo, composed("a caption")),
    contents.poll("Where?", ["Here", "There"], false),
    contents.dice("🎲"),
  ].map((content) => ({ content }));
  const taken = { content: contents.text(composed("taken back")), takenBackAt: 1 };
  outboxMemory.set(td, 7, {
    entries: [{ parts: [...parts, taken], stars: 0, date: 1, state: "waiting" }],
    edits: [
      { messageId: 1, isCaption: false, known: ["old"], content: contents.text(composed("new")), date: 1 },
    ],
    arrived: [],
    foreign: { entries: [], edits: [] },
  });
  const draft = (text: string, isTold?: true) => ({ text: composed(text), earlier: ["older"], isTold });
  unfinishedForm(td, "message", { chatId: 7 }).keep(draft("begun"));
  unfinishedForm(td, "message", { chatId: 8 }).keep(draft("on the phone, too", true));
  unfinishedForm(td, "message", { chatId: secretChat }).keep(draft("in secret", true));
  unfinishedForm(td, "edit", { chatId: 7, messageId: 2 }).keep({
    text: composed("better"),
    time: 1,
    begun: { text: "good", time: 1 },
  });
  unfinishedForm(td, "checklist", { chatId: 7 }).keep({ heading: "To do", entries: ["Soup"] });
  expect(unsentWords(td)).toEqual([
    "a caption",
    "Where?\nHere\nThere",
    "new",
    "begun",
    "in secret",
    "better",
    "To do\nSoup",
  ]);
});
