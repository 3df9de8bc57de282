import { AppStrings, type StringParams } from "./AppStrings.ts";

/** A text that the chosen Telegram language pack may bring; else the program's own. */
export function telegramText(key: string, params: StringParams = {}): string {
  return AppStrings.t(key, params);
}
