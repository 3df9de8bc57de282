/*
 * Builds a controller over a snapshot of preferences and checks how stored texts are read:
 * "native_on_device" and "LINGVA" match no storage key, so both give tdlib, and "pt-BR" finds the
 * label of "pt".
 */
import { expect, test } from "vitest";
import { SnapshotPreferences } from "../../platform/Preferences.ts";
import { TranslationController } from "./TranslationController.ts";

test.each([
  ["native_on_device", "auto", "tdlib", "en", "appLocaleEnglish"],
  ["lingva", "pt-BR", "lingva", "pt-BR", "appLocalePortuguese"],
  ["LINGVA", "uk", "tdlib", "uk", "appLocaleUkrainian"],
])("reads provider %j and target %j", (provider, target, readProvider, readTarget, label) => {
  const preferences = new SnapshotPreferences({
    "translation.provider": provider,
    "translation.targetLanguage": target,
  });
  const translation = new TranslationController(preferences, "");
  expect([translation.provider, translation.targetLanguageCode, translation.targetLanguageLabel]).toEqual([
    readProvider,
    readTarget,
    label,
  ]);
  // Another language comes first, since a target that is already automatic would return early
  // without a save.
  translation.targetLanguageCode = "de";
  translation.targetLanguageCode = "auto";
  expect(preferences.get("translation.targetLanguage")).toBe("auto");
});
