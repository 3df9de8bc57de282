import type { Disposable } from "../base/Disposable.ts";
import { CurrentLocalization } from "./CurrentLocalization.ts";
import { TelegramLanguageController } from "./telegram/TelegramLanguageController.ts";

/** For models that keep texts: tells when `AppStrings` or `telegramText` may give others. */
export function watchTexts(onChange: () => void): Disposable {
  const packs = TelegramLanguageController.shared;
  let strings = packs.loadedStrings;
  const ofProgram = CurrentLocalization.shared.addListener(onChange);
  const ofPack = packs.addListener(() => {
    if (packs.loadedStrings === strings) return;
    strings = packs.loadedStrings;
    onChange();
  });
  return {
    dispose: () => {
      ofProgram.dispose();
      ofPack.dispose();
    },
  };
}
