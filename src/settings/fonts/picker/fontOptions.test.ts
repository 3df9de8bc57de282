/*
 * Checks the order and the ids of the options for text and for code, and which option stands for
 * the stored settings. The lists are built from plain names, without a platform.
 */
import { expect, it } from "vitest";
import { SnapshotPreferences } from "../../../platform/Preferences.ts";
import { ThemeController } from "../../../theme/ThemeController.ts";
import { chosenMonospaceId, monospaceFontOptions } from "./monospaceFontOptions.ts";
import { textFontOptions } from "./textFontOptions.ts";

// A " ?" marks what isn't here yet. "sans-serif-light" begins with "sans", the first of the
// popular ones, while Arial and Inter match none and follow by name. Inter appears twice, as
// installed and as a web font, with different ids.
it("installed text fonts come first, the common ones before all", () => {
  const installed = ["Arial", "Noto Sans CJK SC", "Roboto Condensed", "roboto", "sans-serif-light", "Inter"];
  const options = textFontOptions(installed, ["Inter", "Abel"], new Set(["Inter"]));
  expect(options.map(({ id, isHere }) => `${id}${isHere ? "" : " ?"}`)).toEqual([
    "sans-serif-light",
    "roboto",
    "Roboto Condensed",
    "Noto Sans CJK SC",
    "Arial",
    "Inter",
    "google:Abel ?",
    "google:Inter",
  ]);
});

// Arial and Lobster drop out: one has no name typical of code, the other isn't among the known web
// fonts for it.
it("fonts for code are in the order in which people look for them", () => {
  const installed = ["Arial", "Courier New", "Noto Sans Mono CJK", "Ubuntu Mono"];
  const families = new Set(["Fira Code", "Azeret Mono", "Roboto Mono", "Lobster"]);
  expect(monospaceFontOptions(installed, families, new Set()).map(({ id }) => id)).toEqual([
    "choice:system",
    "choice:courierNew",
    "Noto Sans Mono CJK",
    "Courier New",
    "Ubuntu Mono",
    "google:Roboto Mono",
    "google:Fira Code",
    "google:Azeret Mono",
  ]);
});

it.each([
  ["menlo", "", "choice:menlo"],
  ["googleJetBrainsMono", "", "google:JetBrains Mono"],
  ["custom", "google:Fira Code", "google:Fira Code"],
  ["custom", "Ubuntu Mono", "Ubuntu Mono"],
  ["custom", "", "choice:system"],
])("%s with %j is option %s", (monospaceFontChoice, customMonospaceFontFamily, id) => {
  const preferences = new SnapshotPreferences({ monospaceFontChoice, customMonospaceFontFamily });
  expect(chosenMonospaceId(new ThemeController(preferences))).toBe(id);
});
