/*
 * Checks the wording of byte counts at the borders between units, and that a loaded language
 * changes the units and the decimal mark.
 */
import { expect, it, onTestFinished } from "vitest";
import { currentLocalization } from "./currentLocalization.ts";
import { shortSizeText } from "./shortSizeText.ts";
import { sizeText } from "./sizeText.ts";

/**
 * Two decimals below ten of a unit and one from ten on: 1024 gives "1.00 KB", 10_240 gives "10.0
 * KB".
 */
const exact = (bytes: number) => sizeText(bytes, 2, 1);

it.each([
  [sizeText, 0, "0 B"],
  [sizeText, 1023, "1023 B"],
  [sizeText, 1536, "1.5 KB"],
  [sizeText, 20_480, "20 KB"],
  [sizeText, 3 * 1024 ** 2, "3.0 MB"],
  [sizeText, 5 * 1024 ** 4, "5120 GB"],
  [exact, 1023, "1023 B"],
  [exact, 1024, "1.00 KB"],
  [exact, 10_240, "10.0 KB"],
  [shortSizeText, 1023, "1023 B"],
  [shortSizeText, 1536, "2 KB"],
  [shortSizeText, 1_048_576, "1.0 MB"],
])("%o of %d is %s", (write, bytes, text) => {
  expect(write(bytes)).toBe(text);
});

it("uses the units of the language", async () => {
  // Registered before the switch, so English returns even when the expectation fails.
  onTestFinished(() => currentLocalization.load({ language: "en" }));
  await currentLocalization.load({ language: "fr" });
  expect([sizeText(1536), shortSizeText(3 * 1024 ** 2)]).toEqual(["1,5 Ko", "3,0 Mo"]);
});
