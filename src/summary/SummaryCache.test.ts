import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { SnapshotPreferences } from "../platform/Preferences.ts";
import { SummaryCache } from "./SummaryCache.ts";
import { SummaryResult } from "./SummaryResult.ts";

beforeEach(() => void vi.useFakeTimers({ now: 1_700_000_000_000 }));
afterEach(() => void vi.useRealTimers());

const source = (chatId: number, anchorMessageId = 41) =>
  ({ chatId, anchorMessageId, range: "hours24" }) as const;

it("keeps the latest summaries of forty chats for six hours, over a restart", () => {
  const preferences = new SnapshotPreferences();
  const put = (chatId: number, anchorMessageId = 41) => {
    const reply = `Title: News of ${chatId} up to ${anchorMessageId}\n1. ${"x".repeat(3000)}`;
    new SummaryCache(preferences).put(source(chatId, anchorMessageId), SummaryResult.parse(reply));
    vi.advanceTimersByTime(1000);
  };
  const title = (chatId: number, anchorMessageId?: number) =>
    new SummaryCache(preferences).get(source(chatId, anchorMessageId))?.title;
  for (let chatId = 1; chatId <= 100; chatId++) put(chatId);
  put(100, 42);
  expect([title(60), title(61), title(100), title(100, 42)]).toEqual([
    undefined,
    "News of 61 up to 41",
    undefined,
    "News of 100 up to 42",
  ]);
  vi.advanceTimersByTime(6 * 3600 * 1000 - 1000);
  expect([title(99), title(100, 42)]).toEqual([undefined, "News of 100 up to 42"]);
});
