import type { chatNotificationSettings } from "../../../protocol/generated/td.ts";

const forever = 2_147_483_647;

/**
 * Sound, previews and all the rest stay as they are. What is as muted as everything around it follows that again: else whoever
 * mutes a chat and thinks better of it would still hear it after they have turned off all of its kind.
 */
export function withMute(
  settings: chatNotificationSettings,
  isMuted: boolean,
  /** Undefined when that isn't known: then the settings say it themselves. */
  isRestMuted: boolean | undefined,
): chatNotificationSettings {
  if (isMuted === isRestMuted) return { ...settings, use_default_mute_for: true, mute_for: 0 };
  return { ...settings, use_default_mute_for: false, mute_for: isMuted ? forever : 0 };
}
