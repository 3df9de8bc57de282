import type { AnyKey } from "./AppLocalizations.ts";
import type { StringParams } from "./fillIn.ts";
import { TelegramLanguageController } from "./telegram/TelegramLanguageController.ts";

/** A text that the chosen Telegram language pack may bring; else the program's own. */
export function telegramText(key: AnyKey, params: StringParams = {}): string {
  return TelegramLanguageController.shared.text(key, params);
}
