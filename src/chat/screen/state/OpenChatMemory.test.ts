import { afterEach, expect, it, vi } from "vitest";
import { SnapshotPreferences } from "../../../platform/Preferences.ts";
import { OpenChatMemory } from "./OpenChatMemory.ts";

afterEach(() => vi.restoreAllMocks());

it("opens a chat again after a reload only if it could be drawn", () => {
  vi.spyOn(performance, "getEntriesByType").mockReturnValue([
    { type: "reload" } as PerformanceNavigationTiming,
  ]);
  const preferences = new SnapshotPreferences();
  const chat = { chatId: 7, title: "Seven" };
  const first = new OpenChatMemory(preferences);
  first.keep(chat);
  first.noteDrawn(7, undefined);

  const second = new OpenChatMemory(preferences);
  expect(second.recall()).toMatchObject(chat);
  second.keep(chat);
  // Here the page stopped.
  const third = new OpenChatMemory(preferences);
  expect(third.recall()).toBeNull();

  third.keep(chat);
  third.noteDrawn(7, undefined);
  third.keep({ chatId: 8, title: "Eight" });
  expect(new OpenChatMemory(preferences).recall()).toBeNull();
  third.keep(chat);
  expect(new OpenChatMemory(preferences).recall()).toMatchObject(chat);
});
