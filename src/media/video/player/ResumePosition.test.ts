import { expect, test } from "vitest";
import { SnapshotPreferences } from "../../../platform/Preferences.ts";
import { ResumePosition } from "./ResumePosition.ts";

const message = { chatId: -100, messageId: 7 };
const key = "zelk.video.resume.-100.7";

test.each([
  [10, 5000, 0],
  [60, 30_000, 30],
  [60, 53_000, 0],
  [60, 2500, 0],
  [Number.POSITIVE_INFINITY, 30_000, 30],
  [Number.NaN, 30_000, 0],
])("a video of %d s, left at %d ms, begins at %d s", async (duration, stored, begins) => {
  const preferences = new SnapshotPreferences({ [key]: stored });
  expect(await new ResumePosition(preferences, message).load(duration)).toBe(begins);
});

test("remembers every two seconds, and forgets what was watched to its end", () => {
  const preferences = new SnapshotPreferences();
  const resume = new ResumePosition(preferences, message);
  const after = (position: number) => {
    resume.follow(position, 120);
    return preferences.getInt(key);
  };
  expect([2.1, 4.2, 5, 6.3, 60, 112.5].map(after)).toEqual([undefined, 4200, 4200, 6300, 60_000, undefined]);
  resume.store(45.5, 120);
  expect(preferences.getInt(key)).toBe(45_500);
});

test("goes on where an earlier version of the program stopped", async () => {
  const old = { "tovrel.video.resume.-100.7": 20_000 };
  expect(await new ResumePosition(new SnapshotPreferences(old), message).load(60)).toBe(20);
  const both = new SnapshotPreferences({ ...old, [key]: 40_000 });
  expect(await new ResumePosition(both, message).load(60)).toBe(40);
});
