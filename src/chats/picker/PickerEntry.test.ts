/*
 * Checks which rows pickerEntries offers for a query and in what order, and that a secret chat
 * doesn't hide the person it is with.
 */
import { expect, it } from "vitest";
import { parsePerson } from "../../people/Person.ts";
import { ChatSummary } from "../../records/ChatSummary.ts";
import { asTd } from "../../tdlib/testing/asTd.ts";
import { PickerEntry, pickerEntries } from "./PickerEntry.ts";

const saved = ChatSummary.create({ chatId: 1, title: "Mara", userId: 1, isSavedMessages: true });
/**
 * The name doesn't fit "big SCARF"; the row is found by its last message, whatever the case.
 */
const ana = ChatSummary.create({ chatId: 2, title: "Ana", userId: 2, lastMessageText: "See the Big scarf" });
const person = (id: number, first_name: string, usernames?: object) =>
  parsePerson(asTd({ "@type": "user", id, first_name, usernames }));
const contacts = [person(2, "Ana"), person(3, "Ben", { active_usernames: ["benok"] })];

it.each([
  ["", ["Saved Messages", "Ana", "Ben"]],
  ["  ", ["Saved Messages", "Ana", "Ben"]],
  ["big SCARF", ["Ana"]],
  ["benok", ["Ben"]],
  ["saved", ["Saved Messages"]],
  ["nobody", []],
])("offers for '%s'", (query, titles) => {
  // Saved Messages is passed both in the list and on its own, and Ana is both a chat and a
  // contact, yet each may come out just once.
  expect(pickerEntries([ana, saved], saved, contacts, query).map(PickerEntry.title)).toEqual(titles);
});

it("offers the ordinary chat with somebody beside the secret one", () => {
  // Chat and contact share user 3, but a secret chat doesn't count, so Ben stays as a person after
  // it.
  const secret = ChatSummary.create({ chatId: -2e12 + 5, title: "Ben", userId: 3, kind: "secret" });
  const keys = pickerEntries([secret], undefined, contacts, "ben").map(PickerEntry.key);
  expect(keys).toEqual([`${-2e12 + 5}`, "user 3"]);
});
