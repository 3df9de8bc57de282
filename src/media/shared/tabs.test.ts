/*
 * Checks that no two tabs carry the same label, even where a key is replaced by one of a language
 * pack.
 */
import { expect, it } from "vitest";
import { telegramKeys } from "../../l10n/telegram/telegramKeys.ts";
import { tabs } from "./tabs.ts";

it("have names of their own, also in the words of a language pack", () => {
  const names = tabs.map(({ labelKey }) => telegramKeys.get(labelKey) ?? labelKey);
  expect(new Set(names).size).toBe(tabs.length);
});
