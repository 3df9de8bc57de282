/*
 * Runs the real class over in-memory preferences, seeding or reading the stored JSON directly, so
 * the key format and the milliseconds are checked along with the limits.
 */
import { expect, test } from "vitest";
import { SnapshotPreferences } from "../../../platform/Preferences.ts";
import { ResumePosition } from "./ResumePosition.ts";

const message = { chatId: -100, messageId: 7 };
const stored = (preferences: SnapshotPreferences): Record<string, number> =>
  JSON.parse(preferences.getString("videoPositions") ?? "{}");

// At 53 s of 60 only 7 s remain, within the end margin of 8; 2.5 s is under the earliest 3. A NaN
// duration fails the length comparison, an infinite one passes.
test.each([
  [10, 5000, 0],
  [60, 30_000, 30],
  [60, 53_000, 0],
  [60, 2500, 0],
  [Number.POSITIVE_INFINITY, 30_000, 30],
  [Number.NaN, 30_000, 0],
])("a video of %d s, left at %d ms, begins at %d s", (duration, leftAt, begins) => {
  const preferences = new SnapshotPreferences({ videoPositions: JSON.stringify({ "-100.7": leftAt }) });
  expect(new ResumePosition(preferences, message).load(duration)).toBe(begins);
});

test("remembers every two seconds, and forgets what was watched to its end", () => {
  const preferences = new SnapshotPreferences();
  const resume = new ResumePosition(preferences, message);
  const after = (position: number) => {
    resume.follow(position, 120);
    return stored(preferences)["-100.7"];
  };
  // 2.1 is too early to keep but still counts as the last step, so 4.2 stores and 5 doesn't.
  expect([2.1, 4.2, 5, 6.3, 60, 112.5].map(after)).toEqual([undefined, 4200, 4200, 6300, 60_000, undefined]);
  resume.store(45.5, 120);
  expect(stored(preferences)).toEqual({ "-100.7": 45_500 });
});

test("keeps the latest hundred videos", () => {
  const preferences = new SnapshotPreferences();
  const watch = (messageId: number) =>
    new ResumePosition(preferences, { ...message, messageId }).store(30, 60);
  for (let id = 1; id <= 100; id++) watch(id);
  // Watching 1 again moves it to the front, so 101 pushes out 2.
  watch(1);
  watch(101);
  const positions = stored(preferences);
  expect([Object.keys(positions).length, positions["-100.1"], positions["-100.2"]]).toEqual([
    100,
    30_000,
    undefined,
  ]);
});
