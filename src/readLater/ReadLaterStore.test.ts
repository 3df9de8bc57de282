import { expect, it, vi } from "vitest";
import { SnapshotPreferences } from "../platform/Preferences.ts";
import { ChatMessage } from "../records/ChatMessage.ts";
import { ReadLaterItem } from "./ReadLaterItem.ts";
import { ReadLaterStore } from "./ReadLaterStore.ts";

const key = "readLater";

function open(stored?: string) {
  const preferences = new SnapshotPreferences(stored === undefined ? {} : { [key]: stored });
  return { store: new ReadLaterStore(preferences), preferences };
}

const item = (messageId: number, text = "Hi") =>
  ReadLaterItem.fromMessage(
    5,
    "Ana",
    ChatMessage.create({ id: messageId, text, date: 9, contentType: "messagePhoto" }),
  );

it("keeps each message once, the latest first, over a restart", async () => {
  const { store, preferences } = open();
  expect(await store.add({ ...item(1), addedAt: 1 })).toBe(true);
  expect(await store.add({ ...item(2), addedAt: 2 })).toBe(true);
  expect(await store.add(item(1))).toBe(false);
  await store.markRead(5, 2);

  const again = open(preferences.getString(key)).store;
  expect(again.items.map((entry) => [entry.messageId, entry.read])).toEqual([
    [2, true],
    [1, false],
  ]);
  expect(again.unreadCount).toBe(1);
});

it("neither saves nor tells when nothing changed", async () => {
  const { store, preferences } = open();
  await store.add({ ...item(1), read: true });
  const save = vi.spyOn(preferences, "set");
  const told = vi.fn();
  store.addListener(told);
  await store.markRead(5, 1);
  await store.remove(5, 2);
  expect([save.mock.calls, told.mock.calls]).toEqual([[], []]);
});

it("shows a change before it is on the disk", () => {
  const store = new ReadLaterStore(new SnapshotPreferences({}, () => new Promise(() => {})));
  const told = vi.fn();
  store.addListener(() => told(store.items.length));
  void store.add(item(1));
  expect(told.mock.calls).toEqual([[1]]);
});

it("leaves out only the entries that can't be read", async () => {
  const good = { chatId: 5, messageId: 1, chatTitle: " Ana ", preview: 7, addedAt: 3, read: 1 };
  const { store } = open(JSON.stringify([{ chatId: "5", messageId: 2 }, null, good]));
  expect(store.items).toEqual([
    { chatId: 5, messageId: 1, chatTitle: "Ana", preview: "", date: 0, addedAt: 3, read: false },
  ]);
});

it("puts a broken list aside before the next save would destroy it", async () => {
  const { store, preferences } = open("[{");
  await store.add(item(1));
  expect(preferences.getString("unreadable.readLater")).toBe("[{");
});

it.each([
  ["  ", "[Message]"],
  ["a".repeat(200), "a".repeat(200)],
  ["a".repeat(201), `${"a".repeat(200)}…`],
])("makes a preview", (text, preview) => {
  expect(item(1, text).preview).toBe(preview);
});
