import type { scopeNotificationSettings } from "../../../protocol/generated/td.ts";
import { NotificationSound } from "../../records/NotificationSound.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { KeptSettings } from "../kept/KeptSettings.ts";

/** What was turned off in each account, by kind of chat: Telegram itself forgets it. */
const silenced = perAccount((_: TdAccount) => new Map<string, string>());

/** Turns the sound of one kind of chat off, or on again as it was. */
export function switchSound(
  isOn: boolean,
  settings: KeptSettings<scopeNotificationSettings>,
  scope: string,
  td: TdAccount,
): void {
  const sounds = silenced(td);
  if (!isOn && settings.shown) sounds.set(scope, settings.shown.sound_id);
  const sound_id = isOn ? (sounds.get(scope) ?? NotificationSound.usual) : NotificationSound.none;
  settings.choose({ sound_id });
}
