import { expect, it } from "vitest";
import { ChatSummary } from "../../records/ChatSummary.ts";
import { PickerEntry, pickerEntries } from "./PickerEntry.ts";

const saved = ChatSummary.create({ chatId: 1, title: "Mara", userId: 1, isSavedMessages: true });
const ana = ChatSummary.create({ chatId: 2, title: "Ana", userId: 2, lastMessageText: "See the Big scarf" });
const contacts = [
  { userId: 2, name: "Ana", status: "", isOnline: false },
  { userId: 3, name: "Ben", username: "benok", status: "Online", isOnline: true },
];

it.each([
  ["", ["Saved Messages", "Ana", "Ben"]],
  ["  ", ["Saved Messages", "Ana", "Ben"]],
  ["big SCARF", ["Ana"]],
  ["benok", ["Ben"]],
  ["saved", ["Saved Messages"]],
  ["nobody", []],
])("offers for '%s'", (query, titles) => {
  expect(pickerEntries([ana, saved], saved, contacts, query).map(PickerEntry.title)).toEqual(titles);
});
