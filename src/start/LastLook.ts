import { DirectoryStorage } from "../platform/host/DirectoryStorage.ts";
import type { AppearanceMode } from "../theme/appearanceChoices.ts";
import type { Argb } from "../theme/colors/argb.ts";

const key = "look";

/**
 * How the program looked last in this browser, with the same data. What is shown before its start and after its end is
 * to look the same, and has no settings to ask.
 */
export interface LastLook {
  readonly mode: AppearanceMode;
  readonly brandColor: Argb;
  readonly language: string;
}

export function keepLook({ mode, brandColor, language }: LastLook): void {
  DirectoryStorage.lasting.set(key, { mode, brandColor, language });
}

export function lastLook(): LastLook {
  const stored = DirectoryStorage.lasting.get<LastLook>(key);
  return { mode: "system", brandColor: 0xff007aff, language: navigator.language, ...stored };
}
