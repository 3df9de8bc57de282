import type { NotificationSettingsScope, scopeNotificationSettings } from "../../../protocol/generated/td.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { KeptSettings } from "../kept/KeptSettings.ts";

/** How the user is told of messages in all chats of one kind. */
export function scopeSettings(
  td: Pick<TdAccount, "query" | "updates">,
  name: NotificationSettingsScope["@type"],
): KeptSettings<scopeNotificationSettings> {
  const scope = { "@type": name };
  return new KeptSettings<scopeNotificationSettings>(td, {
    load: () => td.query({ "@type": "getScopeNotificationSettings", scope }),
    send: (notification_settings) =>
      td.query({ "@type": "setScopeNotificationSettings", scope, notification_settings }),
    read: (update) =>
      update["@type"] === "updateScopeNotificationSettings" && update.scope["@type"] === name
        ? update.notification_settings
        : undefined,
  });
}
