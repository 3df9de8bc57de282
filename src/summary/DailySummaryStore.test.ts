import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { SnapshotPreferences } from "../platform/Preferences.ts";
import { DailySummaryStore } from "./DailySummaryStore.ts";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const at = (time: string) => vi.setSystemTime(new Date(`2024-03-05T${time}`));

it("is due once a day from its time on, half an hour after a failure", async () => {
  const store = new DailySummaryStore(new SnapshotPreferences());
  at("20:59:59");
  expect(store.shouldSendNow(-7)).toBe(false);
  await store.setEnabled(-7, true);
  expect(store.shouldSendNow(-7)).toBe(false);
  at("21:00:00");
  expect(store.shouldSendNow(-7)).toBe(true);
  at("21:05:00");
  await store.markAttempt(-7);
  at("21:34:59");
  expect(store.shouldSendNow(-7)).toBe(false);
  at("21:35:00");
  expect(store.shouldSendNow(-7)).toBe(true);
  await store.markSent(-7, DailySummaryStore.dayKey());
  expect([store.shouldSendNow(-7), store.configFor(-7).lastSent]).toEqual([false, "2024-03-05"]);
  await store.setSendTime(-7, 25, -3);
  expect(store.configFor(-7)).toMatchObject({ enabled: true, hour: 23, minute: 0, lastSent: "2024-03-05" });
});

it("reads only what makes sense", () => {
  const stored = { 42: { enabled: true, hour: 7.0 }, x: { enabled: true }, 5: { enabled: 1 }, 6: null };
  const open = (dailySummaries: string) => new DailySummaryStore(new SnapshotPreferences({ dailySummaries }));
  const store = open(JSON.stringify(stored));
  expect([store.enabledChatIds, store.configFor(42).hour]).toEqual([[42], 7]);
  expect(open("[").enabledChatIds).toEqual([]);
});
