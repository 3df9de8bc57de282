import { expect, it } from "vitest";
import { PreferenceScope } from "../../../platform/PreferenceScope.ts";
import { SnapshotPreferences } from "../../../platform/Preferences.ts";
import { OutboxList } from "./OutboxList.ts";

const text = (words: string) => ({ content: { "@type": "inputMessageText", text: { text: words } } });

const listOf = (stored: object) => {
  const preferences = new SnapshotPreferences({ "account.0.outbox.7": JSON.stringify(stored) });
  return new OutboxList({ preferences: new PreferenceScope(preferences, "account.0.") }, 7);
};

it("goes on with what a version left that kept edits among the rest", () => {
  const list = listOf({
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
  });
  expect(list.entries).toMatchObject([{ state: "unsure", after: 3, parts: [{ id: 4, takenBackAt: 20 }] }]);
  expect(list.arrived).toEqual([5]);
  expect(list.edits).toMatchObject([
    { ...text("Hallo"), messageId: 2, isCaption: false, known: [], date: 30 },
  ]);
});
