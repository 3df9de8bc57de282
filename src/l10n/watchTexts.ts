import type { Disposable } from "../base/Disposable.ts";
import { currentLocalization } from "./currentLocalization.ts";
import { packTexts } from "./telegram/packTexts.ts";

/** For models that keep texts: tells when `AppStrings` or `telegramText` may give others, as on another day. */
export function watchTexts(onChange: () => void): Disposable {
  const ofProgram = currentLocalization.addListener(onChange);
  const ofPack = packTexts.addListener(onChange);
  return {
    dispose: () => {
      ofProgram.dispose();
      ofPack.dispose();
    },
  };
}
