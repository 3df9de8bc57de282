import type { scopeNotificationSettings } from "../../../protocol/generated/td.ts";
import { NotificationSound } from "../../records/NotificationSound.ts";
import type { KeptSettings } from "../kept/KeptSettings.ts";

type Sounds = Map<string, string>;

/** What was turned off in each account, by kind of chat: Telegram itself forgets it. */
const silenced = new WeakMap<object, Sounds>();

/** Turns the sound of one kind of chat off, or on again as it was. */
export function switchSound(
  isOn: boolean,
  settings: KeptSettings<scopeNotificationSettings>,
  scope: string,
  account: object,
): void {
  const sounds: Sounds = silenced.get(account) ?? new Map();
  silenced.set(account, sounds);
  if (!isOn && settings.shown) sounds.set(scope, settings.shown.sound_id);
  const sound_id = isOn ? (sounds.get(scope) ?? NotificationSound.usual) : NotificationSound.none;
  settings.choose({ sound_id });
}
