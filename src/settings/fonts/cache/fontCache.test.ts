/*
 * Runs the font cache against a test platform with a fixed set of files, and checks which families
 * are listed, which of them count as in use and which files a deletion leaves. Each case opens a
 * platform and a theme controller of its own, with the preferences it needs.
 */
import { expect, it } from "vitest";
import { installPlatform } from "../../../platform/Platform.ts";
import type { PreferenceValue } from "../../../platform/Preferences.ts";
import { createTestPlatform } from "../../../platform/testing/createTestPlatform.ts";
import { ThemeController } from "../../../theme/ThemeController.ts";
import { downloadedFamilies } from "../picker/textFontOptions.ts";
import { deleteFonts, readFontCache } from "./fontCache.ts";

/**
 * Sixteen digits, as a font file's name has to carry. The Lato file with only four is expected in
 * no list.
 */
const sum = "0123456789abcdef";
/**
 * Path to content, and the length of the content is the size: the two files of Roboto Mono hold 2
 * and 3 characters, hence the 5 bytes expected below.
 */
const files = {
  [`/support/Roboto Mono_regular_${sum}.ttf`]: "12",
  [`/support/Roboto Mono_700italic_${sum}.ttf`]: "345",
  [`/support/Inter_regular_${sum}.ttf`]: "1",
  [`/support/Inter Tight_300_${sum}.ttf`]: "1",
  "/support/Lato_regular_0123.ttf": "not enough digits",
  [`/support/Lato_regular_${sum}.otf`]: "another kind",
  [`/support/emoji_fonts/Lato_regular_${sum}.ttf`]: "another folder",
};

function open(preferences: Record<string, PreferenceValue>) {
  const platform = createTestPlatform({ preferences, files });
  installPlatform(platform);
  return { platform, theme: new ThemeController(platform.preferences) };
}

it.each([
  [{}, ["Inter", "Inter Tight", "Roboto Mono"]],
  [{ fontFallbackChain: ["google:Inter"] }, ["Roboto Mono"]],
  [{ monospaceFontChoice: "googleRobotoMono" }, ["Inter", "Inter Tight"]],
  [
    { monospaceFontChoice: "custom", customMonospaceFontFamily: "google:Roboto Mono" },
    ["Inter", "Inter Tight"],
  ],
  // Only a custom choice uses the family that was typed for it.
  [{ customMonospaceFontFamily: "google:Roboto Mono" }, ["Inter", "Inter Tight", "Roboto Mono"]],
])("with %j, %j can be deleted", async (preferences, unused) => {
  const fonts = await readFontCache(open(preferences).theme);
  expect(fonts.filter(({ isInUse }) => !isInUse).map(({ name }) => name)).toEqual(unused);
  expect(fonts.find(({ name }) => name === "Roboto Mono")).toMatchObject({ bytes: 5 });
});

// Inter enters the chain after the theme was opened, so deleteFonts has to look again at what is
// in use. A family it skips for that reason is no failure, and the answer stays true.
it("deletes exactly what was named, but nothing that was chosen meanwhile", async () => {
  const { platform, theme } = open({});
  theme.addFontToFallbackChain("google:Inter");
  expect(await deleteFonts(theme, ["Roboto Mono", "Inter"])).toBe(true);
  const left = Object.keys(files).filter((path) => !path.includes("Roboto"));
  expect(platform.files.paths).toEqual(left.sort());
});

it("a cached family doesn't make those of a similar name look downloaded", async () => {
  expect([...(await downloadedFamilies(open({}).theme.webFonts))]).toEqual([
    "Inter Tight",
    "Inter",
    "Roboto Mono",
  ]);
});
