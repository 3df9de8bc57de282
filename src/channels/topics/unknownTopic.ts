import type * as td from "../../../protocol/generated/td.ts";

/** What is known of a topic that TDLib only named. */
export const unknownTopic: Omit<td.forumTopic, "info"> = {
  "@type": "forumTopic",
  order: "0",
  is_pinned: false,
  unread_count: 0,
  last_read_inbox_message_id: 0,
  last_read_outbox_message_id: 0,
  unread_mention_count: 0,
  unread_reaction_count: 0,
  unread_poll_vote_count: 0,
  notification_settings: {
    "@type": "chatNotificationSettings",
    use_default_mute_for: true,
    mute_for: 0,
    use_default_sound: true,
    sound_id: "0",
    use_default_show_preview: true,
    show_preview: true,
    use_default_mute_stories: true,
    mute_stories: false,
    use_default_story_sound: true,
    story_sound_id: "0",
    use_default_show_story_poster: true,
    show_story_poster: true,
    use_default_disable_pinned_message_notifications: true,
    disable_pinned_message_notifications: false,
    use_default_disable_mention_notifications: true,
    disable_mention_notifications: false,
  },
};
