import type { NotificationSettingsScope, scopeNotificationSettings } from "../../../protocol/generated/td.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { KeptSettings } from "../../tdlib/choices/KeptSettings.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** How the user is told of messages in all chats of one kind. */
export const scopeSettings = perAccount((td: TdAccount, name: NotificationSettingsScope["@type"]) => {
  const scope = { "@type": name };
  const load = () => td.query({ "@type": "getScopeNotificationSettings", scope });
  return new KeptSettings<scopeNotificationSettings>(td, `notifications/${name}`, {
    load,
    // Until when they are muted is told as a time that runs down: an old one would begin anew.
    send: async (change) =>
      td.query({
        "@type": "setScopeNotificationSettings",
        scope,
        notification_settings: { ...(await load()), ...change },
      }),
    read: (update) =>
      update["@type"] === "updateScopeNotificationSettings" && update.scope["@type"] === name
        ? update.notification_settings
        : undefined,
    onRefused: showFailure,
  });
});
