/*
 * Measures the finished colours instead of comparing them with fixed values: each pair of text and
 * ground has to reach the least contrast for its use. Ten brand colours, with white and black as
 * the extremes, run through both brightnesses.
 */
import { expect, it } from "vitest";
import { AppColors } from "./AppColors.ts";
import { AppTheme } from "./AppTheme.ts";
import { type Argb, rgb, withOpacity } from "./argb.ts";
import { brandShades } from "./brandShades.ts";
import { contrast, over, readable } from "./contrast.ts";
import { grounds, wallpaperGrounds, white } from "./grounds.ts";

const brands = [0x007aff, 0x34c759, 0xff9500, 0xff2d55, 0xaf52de, 0x5ac8fa, 0xffcc00, 0x5856d6, 0xffffff, 0];
const themes = (["light", "dark"] as const).flatMap((brightness) =>
  brands.map((brand) => ({ brightness, brand: rgb(brand), name: `#${brand.toString(16)} ${brightness}` })),
);

it("measures as people are used to", () => {
  expect(contrast(rgb(0), white)).toBeCloseTo(21);
  expect(contrast(rgb(0x767676), white)).toBeCloseTo(4.54, 2);
});

it("leaves alone what can be read, and keeps the hue of what can't", () => {
  expect(readable(rgb(0x007aff), white)).toBe(rgb(0x007aff));
  const yellow = readable(rgb(0xffcc00), white);
  expect(contrast(yellow, white)).toBeGreaterThanOrEqual(4.5);
  // The upper bound shows that the search stops at the first shade that is good enough.
  expect(contrast(yellow, white)).toBeLessThan(4.8);
  // Mixing towards black scales the channels alike, so green to red stays near 204 / 255 = 0.8 and
  // blue stays 0.
  const [red = 0, green = 0, blue = 0] = [(yellow >> 16) & 255, (yellow >> 8) & 255, yellow & 255];
  expect([green / red, blue]).toEqual([expect.closeTo(0xcc / 0xff, 1), 0]);
});

it.each(themes)("can be read in the brand colour $name", ({ brand, brightness }) => {
  const ground = grounds[brightness];
  const { text, textOnAccent, fill, bubble, glass } = brandShades(brand, brightness);
  const brightest = brightness === "light" ? white : wallpaperGrounds.dark;
  // The fill of a button comes from readable, which is content with 3; the other shades aim for
  // 4.5. The 0.18 has to match accentOpacity in brandShades.ts.
  const pairs: Record<string, readonly [Argb, Argb, number]> = {
    text: [text, ground, 4.5],
    chosenTab: [textOnAccent, over(withOpacity(text, 0.18), ground), 4.5],
    button: [white, fill, 3],
    outgoingBubble: [white, over(glass, brightest), 4.5],
    outgoingCaption: [white, bubble, 4.5],
  };
  for (const [what, [one, other, least]] of Object.entries(pairs))
    expect(contrast(one, other), what).toBeGreaterThanOrEqual(least);
});

it("can read white on what isn't to catch the eye, and the letter in every avatar", () => {
  for (const { mutedFill } of [AppColors.light, AppColors.dark])
    expect(contrast(white, mutedFill)).toBeGreaterThanOrEqual(3);
  // The code points from "a", 97, to "h", 104, leave eight different remainders when divided by 8,
  // so each colour of the avatar palette gets its turn.
  for (const title of "abcdefgh")
    expect(contrast(white, AppTheme.avatarColor(title))).toBeGreaterThanOrEqual(3);
});
