/*
 * Checks where the archive row goes for two placements and how far down the first unread chat
 * begins, counting in rows of 66 px.
 */
import { expect, it } from "vitest";
import { ChatSummary } from "../../records/ChatSummary.ts";
import { assistantInsertionIndex, firstUnreadOffset, visibleRowCount } from "./listGeometry.ts";

const chats = (...dates: readonly number[]) =>
  dates.map((lastMessageDate, index) => ChatSummary.create({ chatId: index, title: "", lastMessageDate }));
const chat = (fields: Partial<ChatSummary>) => ChatSummary.create({ chatId: 1, title: "", ...fields });

it("puts the archive behind the first screenful, or at the end of a short list", () => {
  const rows = visibleRowCount(700);
  // 700 / 66 rounds up to 11 rows, and one more gives index 12; with three chats the index stops
  // at 3.
  expect(assistantInsertionIndex(chats(...Array(30).fill(1)), chats(1), rows, "secondScreen")).toBe(12);
  expect(assistantInsertionIndex(chats(1, 2, 3), chats(1), rows, "secondScreen")).toBe(3);
});

it.each([
  ["newer than all", 9, 0],
  ["as old as a chat", 5, 2],
  ["without a date", 0, 3],
])("puts the archive where its newest message belongs: %s", (_, newest, index) => {
  // Among the dates 8, 5 and 2, a newest of 5 passes the chat of equal age and lands before 2.
  expect(assistantInsertionIndex(chats(8, 5, 2), chats(newest), 5, "chronological")).toBe(index);
});

it("finds the first unread chat, past muted ones and the archive", () => {
  const list = [
    chat({}),
    chat({ unreadCount: 2, isMuted: true }),
    chat({}),
    chat({ isMarkedAsUnread: true }),
  ];
  expect(firstUnreadOffset(list, null, 50)).toBe(50 + 3 * 66);
  // The archive at 3 pushes the chat with index 3 down by one row.
  expect(firstUnreadOffset(list, 3, 0)).toBe(4 * 66);
  expect(firstUnreadOffset(list.slice(0, 3), null, 50)).toBeNull();
});
