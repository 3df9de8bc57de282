import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { asStored } from "../core/asStored.ts";
import { make } from "../core/make.ts";
import { local, ok, refuse } from "../core/requests.ts";
import { sampleFile } from "../state/sampleFile.ts";

const savedSound = ({ world }: Account): td.notificationSound =>
  make<td.notificationSound>({
    "@type": "notificationSound",
    id: "7300112233445570001",
    duration: 4,
    title: "Tram bell",
    sound: sampleFile(world.files, "music/tune.mp3", { name: "tram-bell.mp3" }),
  });

export const notificationRequests = local({
  getSavedNotificationSounds: (account) => ({
    "@type": "notificationSounds",
    notification_sounds: [savedSound(account)],
  }),

  getSavedNotificationSound(account, { notification_sound_id }) {
    const sound = savedSound(account);
    if (notification_sound_id !== sound.id) refuse(404, "Not Found");
    return sound;
  },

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
});
