import { afterEach, beforeEach, expect, it, onTestFinished, vi } from "vitest";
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

it.each([
  ["the same evening, a day earlier", "2028-01-02T21:01+14:00", "Pacific/Honolulu", false],
  ["the next evening there, of the day that was told", "2028-01-02T21:00-10:00", "Pacific/Honolulu", true],
  ["none: the next evening", "2028-01-03T21:00+14:00", "Pacific/Kiritimati", true],
  ["the same night", "2028-01-02T23:59+14:00", "Pacific/Kiritimati", false],
])("after a journey across the date line: %s", async (_, time, zone, isDue) => {
  onTestFinished(() => void vi.unstubAllEnvs());
  vi.stubEnv("TZ", "Pacific/Kiritimati");
  const store = new DailySummaryStore(new SnapshotPreferences());
  vi.setSystemTime(new Date("2028-01-02T21:00+14:00"));
  await store.setEnabled(-7, true);
  await store.markSent(-7, DailySummaryStore.dayKey());
  vi.stubEnv("TZ", zone);
  vi.setSystemTime(new Date(time));
  expect(store.shouldSendNow(-7)).toBe(isDue);
});

it("reads only what makes sense", () => {
  const stored = { 42: { enabled: true, hour: 7.0 }, x: { enabled: true }, 5: { enabled: 1 }, 6: null };
  const open = (dailySummaries: string) => new DailySummaryStore(new SnapshotPreferences({ dailySummaries }));
  const store = open(JSON.stringify(stored));
  expect([store.enabledChatIds, store.configFor(42).hour]).toEqual([[42], 7]);
  expect(open("[").enabledChatIds).toEqual([]);
});
