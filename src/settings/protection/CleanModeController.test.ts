import { expect, it, test } from "vitest";
import { SnapshotPreferences } from "../../platform/Preferences.ts";
import { ThemeController } from "../../theme/ThemeController.ts";
import { KeywordBlocker } from "../keywords/KeywordBlocker.ts";
import { CleanModeController } from "./CleanModeController.ts";

function start(stored: Record<string, string | boolean> = {}) {
  const preferences = new SnapshotPreferences(stored);
  const theme = new ThemeController(preferences);
  const keywords = new KeywordBlocker(preferences);
  const clean = new CleanModeController(preferences, theme, keywords);
  const shown = () => [theme.showChannelsTab, theme.showMemberTags, theme.showMessageMetaIndicators];
  return { preferences, keywords, clean, shown };
}

it("quiets the program, and puts the look back as it was", async () => {
  const { preferences, keywords, clean, shown } = start({ showChannelsTab: false, showMemberTags: true });
  keywords.setFilteringEnabled(false);
  await clean.setEnabled(true);
  expect(shown()).toEqual([false, false, false]);
  expect([keywords.keywords.length, keywords.filteringEnabled]).toEqual([15, true]);
  expect(preferences.get("cleanModeEnabled")).toBe(true);
  await clean.setEnabled(false);
  expect(shown()).toEqual([false, true, true]);
  expect([keywords.keywords.length, keywords.filteringEnabled]).toEqual([15, false]);
});

test.each(["{", "null", '{"showMemberTags":"yes"}'])(
  "survives %j in place of the look it kept",
  async (text) => {
    const { preferences, clean, shown } = start();
    await clean.setEnabled(true);
    await preferences.set("cleanModeSnapshot", text);
    await clean.setEnabled(false);
    expect([clean.enabled, ...shown()]).toEqual([false, false, false, false]);
  },
);
