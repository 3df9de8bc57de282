import type * as td from "../../protocol/generated/td.ts";
import { defaultNotifications } from "./openPrivateChat.ts";

export const newTopic = (info: td.forumTopicInfo): td.forumTopic => ({
  "@type": "forumTopic",
  info,
  order: "0",
  is_pinned: false,
  unread_count: 0,
  last_read_inbox_message_id: 0,
  last_read_outbox_message_id: 0,
  unread_mention_count: 0,
  unread_reaction_count: 0,
  unread_poll_vote_count: 0,
  notification_settings: defaultNotifications,
});
