import { remember } from "../../platform/remember.ts";
import { NotificationSound } from "../../records/NotificationSound.ts";
import type { KeptSettings } from "../../tdlib/choices/KeptSettings.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { ScopeNotices } from "./scopeSettings.ts";

/** Turns the sound of one kind of chat off, or on again as it was: Telegram itself forgets that. */
export function switchSound(
  isOn: boolean,
  settings: KeptSettings<ScopeNotices>,
  scope: string,
  { preferences }: TdAccount,
): void {
  const key = `silencedSound.${scope}`;
  if (!isOn) remember(preferences, key, settings.shown?.sound_id);
  const sound_id = isOn ? (preferences.getString(key) ?? NotificationSound.usual) : NotificationSound.none;
  settings.choose({ sound_id });
}
