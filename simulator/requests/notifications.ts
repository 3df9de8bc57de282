import type * as td from "../../protocol/generated/td.ts";
import { asStored } from "../core/asStored.ts";
import { local, ok, refuse } from "../core/requests.ts";
import { chatsOf } from "./chats.ts";

export const notificationRequests = local({
  getScopeNotificationSettings(account, { scope }) {
    const type = scope?.["@type"] ?? refuse(400, "Scope must be non-empty");
    return account.world.chats.scopes.get(type) ?? refuse(400, "Scope not found");
  },

  setScopeNotificationSettings(account, { scope, notification_settings }) {
    if (!scope || !notification_settings) return refuse(400, "New notification settings must be non-empty");
    const settings = asStored<td.scopeNotificationSettings>(notification_settings);
    account.world.chats.changeScope(scope["@type"], settings);
    return ok;
  },

  setChatNotificationSettings(account, { chat_id, notification_settings }) {
    if (!notification_settings) return refuse(400, "New notification settings must be non-empty");
    const stored = asStored<td.chatNotificationSettings>(notification_settings);
    // The id of a sound that follows the default means nothing.
    const settings = stored.use_default_sound ? { ...stored, sound_id: "-1" } : stored;
    account.world.chats.change(
      account.world.chats.get(chat_id),
      { notification_settings: settings },
      { "@type": "updateChatNotificationSettings", chat_id, notification_settings: settings },
    );
    return ok;
  },

  getChatNotificationSettingsExceptions(account) {
    const changed = [...account.world.chats.all].filter(
      (chat) => !chat.record.notification_settings.use_default_mute_for,
    );
    return chatsOf(changed);
  },

  resetAllNotificationSettings: () => ok,
  removeNotification: () => ok,
  removeNotificationGroup: () => ok,
});
