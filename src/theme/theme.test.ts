import { afterEach, describe, expect, it, vi } from "vitest";
import { currentLocalization } from "../l10n/currentLocalization.ts";
import { DateText } from "../l10n/DateText.ts";
import { AppColors } from "./colors/AppColors.ts";
import { AppTheme } from "./colors/AppTheme.ts";
import { cssColor } from "./colors/argb.ts";
import { colorRules } from "./colors/colorStyleSheet.ts";
import { orbsFor } from "./wallpaper/paintWallpaper.ts";

describe("colours", () => {
  it("stand in the style sheet for both brightnesses", () => {
    const [light, dark] = colorRules().split('[data-theme="dark"]');
    expect(light).toContain("--color-card-background: #ffffffb8;");
    expect(dark).toContain("--color-card-background: #2c2c2eb8;");
  });

  it("mix from one table to the other", () => {
    const { light, dark, lerp } = AppColors;
    expect(lerp(light, dark, 0)).toEqual(light);
    expect(lerp(light, dark, 1)).toEqual(dark);
    expect(cssColor(lerp(light, dark, 0.5).label)).toBe("#808080");
  });

  it.each([
    ["", 0xff007aff],
    ["A", 0xff24883d],
    ["AB", 0xffff2d55],
    // One code point, though two characters for JavaScript: 0x1F600 leaves 0.
    ["😀", 0xff007aff],
  ])("of the avatar of %j", (title, color) => {
    expect(AppTheme.avatarColor(title)).toBe(color);
  });
});

describe("DateText", () => {
  afterEach(() => vi.useRealTimers());

  it.each([
    ["2025-06-10T09:05", "09:05", "09:05", "09:05"],
    ["2025-02-03T18:30", "02/03", "02/03 18:30", "18:30"],
    ["2021-02-03T18:30", "2021/02/03", "2021/02/03 18:30", "18:30"],
    ["2024-06-10T09:05", "2024/06/10", "2024/06/10 09:05", "09:05"],
    ["1970-01-01T00:00", "", "", ""],
  ])("%s", (moment, list, separator, bubble) => {
    vi.useFakeTimers({ now: new Date("2025-06-10T12:00") });
    const seconds = new Date(moment).getTime() / 1000;
    expect(DateText.listLabel(seconds)).toBe(list);
    expect(DateText.separatorLabel(seconds)).toBe(separator);
    expect(DateText.bubbleLabel(seconds)).toBe(bubble);
  });

  it.each([
    ["de", "03.02."],
    ["es", "3/2"],
    ["ja", "02/03"],
  ])("writes day and month in the order of %s", async (language, label) => {
    vi.useFakeTimers({ now: new Date("2025-06-10T12:00") });
    await currentLocalization.load({ language });
    expect(DateText.listLabel(new Date("2025-02-03T18:30").getTime() / 1000)).toBe(label);
    await currentLocalization.load({ language: "en" });
  });
});

it("the lights of a wallpaper keep their positions and lie within it", () => {
  const orbs = orbsFor(3, 400, 800);
  expect(orbsFor(3, 400, 800)).toEqual(orbs);
  for (const { x, y, radius } of orbs) {
    expect(x).toBeGreaterThanOrEqual(60);
    expect(x).toBeLessThan(340);
    expect(y).toBeGreaterThanOrEqual(80);
    expect(y).toBeLessThan(720);
    expect(radius).toBeGreaterThanOrEqual(112);
    expect(radius).toBeLessThan(200);
  }
});
