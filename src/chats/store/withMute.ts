import type { chatNotificationSettings } from "../../../protocol/generated/td.ts";

const forever = 2_147_483_647;

/**
 * Sound, previews and all the rest stay as they are. An exception that is none any more goes: else whoever mutes a chat and
 * thinks better of it would still hear it after they have turned off all of its kind.
 */
export function withMute(
  settings: chatNotificationSettings,
  isMuted: boolean,
  /** What holds for everything around it; undefined when that isn't known. */
  isRestMuted: boolean | undefined,
): chatNotificationSettings {
  const wasException = !settings.use_default_mute_for;
  // Telegram may never have heard of what its user thought better of.
  if (isMuted === isRestMuted && (wasException || !isMuted))
    return { ...settings, use_default_mute_for: true, mute_for: 0 };
  return { ...settings, use_default_mute_for: false, mute_for: isMuted ? forever : 0 };
}
