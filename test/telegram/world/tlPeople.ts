import type { Written } from "../scheme/Tl.ts";
import type { Person } from "./Person.ts";
import type { ServerChat } from "./ServerChat.ts";
import { longAgo, now } from "./time.ts";

/** Access hashes only have to be the same each time. */
export const accessHash = (id: number): number => id * 7;

export function tlUser(person: Person, me: number): Written<"User"> {
  const { id, isBot, isContact, isOnline, photoId } = person;
  return {
    _: "user",
    id,
    access_hash: accessHash(id),
    first_name: person.firstName,
    last_name: person.lastName,
    username: person.username,
    phone: person.phone,
    self: id === me,
    contact: isContact,
    mutual_contact: isContact,
    bot: isBot,
    bot_info_version: isBot ? 1 : undefined,
    premium: person.isPremium,
    color: person.color,
    profile_color: person.profileColor,
    emoji_status: person.emojiStatus,
    photo: photoId ? { _: "userProfilePhoto", photo_id: photoId, dc_id: 2 } : undefined,
    status: isBot
      ? undefined
      : isOnline
        ? { _: "userStatusOnline", expires: now() + 300 }
        : { _: "userStatusOffline", was_online: now() - 3600 },
  };
}

/** What a chat offers above its messages. */
export const peerSettings = ({ isContact }: Person): Written<"PeerSettings"> => ({
  _: "peerSettings",
  add_contact: !isContact,
  block_contact: !isContact,
});

const everyRight: Written<"ChatAdminRights"> = {
  _: "chatAdminRights",
  change_info: true,
  post_messages: true,
  edit_messages: true,
  delete_messages: true,
  ban_users: true,
  invite_users: true,
  pin_messages: true,
  manage_topics: true,
  other: true,
};

export function tlChat(chat: ServerChat): Written<"Chat"> {
  const { id, info, isBroadcast } = chat;
  const photo = { _: "chatPhotoEmpty" } as const;
  const default_banned_rights = {
    _: "chatBannedRights",
    until_date: 0x7fffffff,
    send_messages: info.isReadOnly,
  } as const;
  if (chat.kind === "group") {
    return {
      _: "chat",
      id,
      title: info.title,
      photo,
      participants_count: info.members?.length ?? 0,
      date: longAgo,
      version: 1,
      creator: info.isMine,
      left: info.hasLeft,
      default_banned_rights,
    };
  }
  return {
    _: "channel",
    id,
    access_hash: accessHash(id),
    title: info.title,
    username: info.username,
    photo,
    date: longAgo,
    megagroup: !isBroadcast,
    broadcast: isBroadcast,
    forum: info.isForum,
    has_link: Boolean(chat.linked),
    creator: info.isMine,
    left: info.hasLeft,
    participants_count: info.memberCount ?? info.members?.length ?? 120,
    admin_rights: info.isMine ? everyRight : undefined,
    default_banned_rights: isBroadcast ? undefined : default_banned_rights,
    slowmode_enabled: Boolean(info.slowModeSeconds),
  };
}
