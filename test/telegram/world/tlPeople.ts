import type { Written } from "../scheme/Tl.ts";
import type { Person } from "./Person.ts";
import type { ServerChat } from "./ServerChat.ts";
import { isInside, isLeader, rightsOf, tlRestrictions, tlRights } from "./ServerMember.ts";
import { activeStories } from "./ServerStory.ts";
import { longAgo, now } from "./time.ts";

/** Access hashes only have to be the same each time. */
export const accessHash = (id: number): number => id * 7;

/** The library tells of each change. */
const anHourAgo = now() - 3600;

export function tlUser(person: Person, me: number): Written<"User"> {
  const { id, bot, isContact, photos = [] } = person;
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
    bot: Boolean(bot),
    bot_info_version: bot ? 1 : undefined,
    bot_forum_view: bot?.hasTopics,
    bot_forum_can_manage_topics: bot?.hasTopics,
    bot_has_main_app: Boolean(bot?.mainApp),
    premium: person.isPremium,
    stories_max_id: recentStory(person.newestStory),
    color: person.color,
    profile_color: person.profileColor,
    emoji_status: person.emojiStatus,
    photo: photos[0] && { _: "userProfilePhoto", photo_id: photos[0].id, dc_id: 2 },
    status: bot ? undefined : tlStatus(person),
  };
}

export function tlStatus({ isOnline, lastSeen = anHourAgo, hidesStatus }: Person): Written<"UserStatus"> {
  if (hidesStatus) return { _: "userStatusRecently" };
  return isOnline
    ? { _: "userStatusOnline", expires: now() + 300 }
    : { _: "userStatusOffline", was_online: lastSeen };
}

/** What a chat offers above its messages. */
export const peerSettings = ({ isContact }: Person): Written<"PeerSettings"> => ({
  _: "peerSettings",
  add_contact: !isContact,
  block_contact: !isContact,
});

/** Without it the library takes it that there are no stories. */
const recentStory = (max_id: number | undefined): Written<"RecentStory"> | undefined =>
  max_id ? { _: "recentStory", max_id } : undefined;

export function tlChat(chat: ServerChat): Written<"Chat"> {
  const { id, info, own, isBroadcast } = chat;
  const isForbidden = own?.role === "removed";
  const photo = tlChatPhoto(info.photo);
  const default_banned_rights = tlRestrictions(info.restrictions);
  const common = {
    id,
    title: info.title,
    photo,
    date: longAgo,
    creator: own?.role === "owner",
    left: !isInside(own),
    noforwards: info.isProtected,
    participants_count: chat.memberCount ?? chat.inside.length,
    admin_rights: own && isLeader(own) ? tlRights(rightsOf(own)) : undefined,
  };
  if (chat.kind === "group") {
    if (isForbidden) return { _: "chatForbidden", id, title: info.title };
    const { successor } = chat;
    return {
      _: "chat",
      ...common,
      version: chat.version,
      default_banned_rights,
      deactivated: Boolean(successor),
      migrated_to: successor && {
        _: "inputChannel",
        channel_id: successor.id,
        access_hash: accessHash(successor.id),
      },
    };
  }
  const kind = { megagroup: !isBroadcast, broadcast: isBroadcast };
  const access_hash = accessHash(id);
  if (isForbidden) return { _: "channelForbidden", id, access_hash, title: info.title, ...kind };
  return {
    _: "channel",
    ...common,
    ...kind,
    access_hash,
    stories_max_id: recentStory(activeStories(chat).at(-1)?.id),
    username: info.username,
    forum: info.isForum,
    join_to_send: info.isForMembersOnly,
    join_request: info.asksFirst,
    signatures: info.isSigned,
    has_link: Boolean(chat.linked),
    banned_rights: own?.restrictions && tlRestrictions(own.restrictions),
    default_banned_rights: isBroadcast ? undefined : default_banned_rights,
    slowmode_enabled: Boolean(info.slowModeSeconds),
  };
}

const tlChatPhoto = (photo: Written<"Photo"> | undefined): Written<"ChatPhoto"> =>
  photo?._ === "photo" ? { _: "chatPhoto", photo_id: photo.id, dc_id: photo.dc_id } : { _: "chatPhotoEmpty" };
