/*
 * Loads, changes and follows the notification settings of one kind of chat, reduced to the three
 * things that the page can switch. The main translation is between Telegram's remaining mute time
 * and a plain yes or no. Loading and updates go through the same reduction, while sending starts
 * from Telegram's full settings and lays the change over them.
 */
import type { NotificationSettingsScope, scopeNotificationSettings } from "../../../protocol/generated/td.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { KeptSettings } from "../../tdlib/choices/KeptSettings.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

/**
 * In seconds, as mute_for is: 365 × 86,400 = 31,536,000.
 */
const year = 365 * 86_400;

export interface ScopeNotices extends Pick<scopeNotificationSettings, "show_preview" | "sound_id"> {
  /** Telegram has a time that runs down. */
  readonly isMuted: boolean;
}

/** How the user is told of messages in all chats of one kind. */
export const scopeSettings = perAccount((td: TdAccount, name: NotificationSettingsScope["@type"]) => {
  const scope = { "@type": name };
  // Used for loading and again before each change, as the reduced form lacks the fields that have
  // to be sent back.
  const ask = () => td.query({ "@type": "getScopeNotificationSettings", scope });
  return new KeptSettings<ScopeNotices>(td, `notifications/${name}`, {
    load: async () => noticesOf(await ask()),
    async send({ isMuted, ...change }) {
      // Without isMuted in the change, mute_for stays as Telegram has it. Switching the preview
      // thus neither ends a mute with 600 seconds left nor stretches it to a year.
      const mute = isMuted === undefined ? {} : { mute_for: isMuted ? year : 0 };
      // The order matters: later spreads win, so the change must come after the settings just
      // asked for.
      const notification_settings = { ...(await ask()), ...change, ...mute };
      await td.query({ "@type": "setScopeNotificationSettings", scope, notification_settings });
    },
    // Updates for other kinds of chat arrive here too; undefined says that an update doesn't
    // concern these settings.
    read: (update) =>
      update["@type"] === "updateScopeNotificationSettings" && update.scope["@type"] === name
        ? noticesOf(update.notification_settings)
        : undefined,
    onRefused: showFailure,
  });
});

const noticesOf = ({ mute_for, show_preview, sound_id }: scopeNotificationSettings): ScopeNotices => ({
  isMuted: mute_for > 0,
  show_preview,
  sound_id,
});
