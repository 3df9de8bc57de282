/*
 * Supplies the defaults of a new chat and opens private chats on demand. openPrivateChat returns
 * the chat that the world already has, or builds one from the user's record through blankChat and
 * adds it with an empty message store. The lookup works because a private chat has the same id as
 * its user.
 */
import type * as td from "../../protocol/generated/td.ts";
import { make } from "../core/make.ts";
import { Chat } from "./Chat.ts";
import { MessageStore } from "./MessageStore.ts";
import type { World } from "./World.ts";

/**
 * Changing the info, inviting and pinning aren't granted here; hasRight gives members only what is
 * exactly true.
 */
export const allPermissions: td.chatPermissions = make<td.chatPermissions>({
  "@type": "chatPermissions",
  can_send_basic_messages: true,
  can_send_audios: true,
  can_send_documents: true,
  can_send_photos: true,
  can_send_videos: true,
  can_send_video_notes: true,
  can_send_voice_notes: true,
  can_send_polls: true,
  can_send_other_messages: true,
  can_add_link_previews: true,
  can_react_to_messages: true,
});

/**
 * The chat follows the defaults of its scope in all that is named here, so its own sound ids don't
 * come into play.
 */
export const defaultNotifications: td.chatNotificationSettings = make<td.chatNotificationSettings>({
  "@type": "chatNotificationSettings",
  use_default_mute_for: true,
  use_default_sound: true,
  sound_id: "-1",
  use_default_show_preview: true,
  use_default_mute_stories: true,
  use_default_story_sound: true,
  story_sound_id: "-1",
  use_default_show_story_poster: true,
  use_default_disable_pinned_message_notifications: true,
  use_default_disable_mention_notifications: true,
});

/**
 * The caller's fields come last and win. The accent colour follows from the id, 100 giving 100 % 7
 * = 2; Math.abs keeps it from going negative for the ids of groups.
 */
export const blankChat = (fields: Pick<td.chat, "id" | "type" | "title"> & Partial<td.chat>): td.chat =>
  make<td.chat>({
    "@type": "chat",
    accent_color_id: Math.abs(fields.id) % 7,
    profile_accent_color_id: -1,
    permissions: allPermissions,
    notification_settings: defaultNotifications,
    available_reactions: { "@type": "chatAvailableReactionsAll", max_reaction_count: 11 },
    video_chat: make<td.videoChat>({ "@type": "videoChat" }),
    can_be_deleted_only_for_self: true,
    ...fields,
  });

/** The chat with a user; it exists from the first time that somebody asks for it. */
export function openPrivateChat(world: World, userId: number): Chat {
  const known = world.chats.find(userId);
  // A second Chat for the same user would start with a store of its own, without the messages of
  // the first.
  if (known) return known;
  const user = world.users.get(userId);
  const photo = user.profile_photo;
  return world.chats.add(
    new Chat(
      blankChat({
        id: userId,
        type: { "@type": "chatTypePrivate", user_id: userId },
        title: world.users.name(userId),
        photo: photo && {
          "@type": "chatPhotoInfo",
          small: photo.small,
          big: photo.big,
          minithumbnail: photo.minithumbnail,
          has_animation: photo.has_animation,
          is_personal: photo.is_personal,
        },
        accent_color_id: user.accent_color_id,
        can_be_deleted_for_all_users: userId !== world.users.me,
      }),
      new MessageStore(),
    ),
  );
}
