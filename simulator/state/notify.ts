import type * as td from "../../protocol/generated/td.ts";
import type { World } from "./World.ts";

/**
 * What the library would show by itself, for programs that want to hear of it. It does so at once: nobody uses another
 * device. Whether the chat is muted they know themselves.
 */
export function notify(world: World, message: td.message): void {
  const { chat_id, date, id } = message;
  if (!world.account.settings.has("notification_group_count_max")) return;
  const type = { "@type": "notificationTypeNewMessage", message, show_preview: true } as const;
  world.emit({
    "@type": "updateNotificationGroup",
    notification_group_id: Math.abs(chat_id),
    type: { "@type": "notificationGroupTypeMessages" },
    chat_id,
    notification_settings_chat_id: chat_id,
    notification_sound_id: "-1",
    total_count: 1,
    added_notifications: [{ "@type": "notification", id, date, is_silent: false, type }],
    removed_notification_ids: [],
  });
}
