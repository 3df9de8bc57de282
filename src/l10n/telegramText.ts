import type { AnyKey } from "./AppLocalizations.ts";
import type { StringParams } from "./fillIn.ts";
import { packTexts, textOfPack } from "./telegram/packTexts.ts";

/** A text that the chosen Telegram language pack may bring; else the program's own. */
export function telegramText(key: AnyKey, params: StringParams = {}): string {
  return textOfPack(packTexts.value, key, params);
}
