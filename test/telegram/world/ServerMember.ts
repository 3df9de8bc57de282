import type { Written } from "../scheme/Tl.ts";
import { peerOf } from "./tlPeer.ts";

export type AdminRights = Partial<Omit<Written<"ChatAdminRights">, "_">>;
/** What somebody may not do. */
export type Restrictions = Partial<Omit<Written<"ChatBannedRights">, "_">>;

/** What somebody is in a group or channel; also who left it, or was removed and can't come back. */
export interface ServerMember {
  readonly id: number;
  readonly role: "owner" | "administrator" | "member" | "left" | "removed";
  readonly rights?: AdminRights;
  readonly restrictions?: Restrictions;
  /** What the group calls them. */
  readonly rank?: string;
  /** Who made them what they are. */
  readonly by: number;
  /** Seconds since 1970. */
  readonly since: number;
}

export const everyRight: AdminRights = {
  change_info: true,
  post_messages: true,
  edit_messages: true,
  delete_messages: true,
  ban_users: true,
  invite_users: true,
  pin_messages: true,
  add_admins: true,
  manage_call: true,
  other: true,
  manage_topics: true,
};

export const isInside = (member: ServerMember | undefined): boolean =>
  member !== undefined && member.role !== "left" && member.role !== "removed";

export const isLeader = ({ role }: ServerMember): boolean => role === "owner" || role === "administrator";

/** An owner can do everything, and choose to have no name. */
export const rightsOf = ({ role, rights }: ServerMember): AdminRights =>
  role === "owner" ? { ...everyRight, ...rights } : (rights ?? {});

export const tlRights = (rights: AdminRights): Written<"ChatAdminRights"> => ({
  _: "chatAdminRights",
  other: true,
  ...rights,
});

/** Nothing at all may be written. */
export const silence: Restrictions = {
  send_messages: true,
  send_media: true,
  send_plain: true,
  send_photos: true,
  send_videos: true,
  send_roundvideos: true,
  send_audios: true,
  send_voices: true,
  send_docs: true,
  send_stickers: true,
  send_gifs: true,
  send_games: true,
  send_inline: true,
  send_polls: true,
  embed_links: true,
};

const forever = 0x7fffffff;

export const tlRestrictions = (restrictions: Restrictions = {}): Written<"ChatBannedRights"> => ({
  _: "chatBannedRights",
  until_date: forever,
  ...restrictions,
});

/** In channels and large groups. */
export function tlParticipant(member: ServerMember, me: number): Written<"ChannelParticipant"> {
  const { id, role, restrictions, rank, by, since: date } = member;
  const admin_rights = tlRights(rightsOf(member));
  if (role === "owner") return { _: "channelParticipantCreator", user_id: id, admin_rights, rank };
  if (role === "administrator") {
    const own = id === me ? { self: true, inviter_id: by } : {};
    const common = { user_id: id, promoted_by: by, date, admin_rights, rank };
    return { _: "channelParticipantAdmin", can_edit: by === me, ...own, ...common };
  }
  if (role === "removed" || restrictions) {
    const banned_rights = tlRestrictions(role === "removed" ? { view_messages: true } : restrictions);
    const common = { peer: peerOf(id), kicked_by: by, date, banned_rights, rank };
    return { _: "channelParticipantBanned", left: !isInside(member), ...common };
  }
  if (role === "left") return { _: "channelParticipantLeft", peer: peerOf(id) };
  if (id === me) return { _: "channelParticipantSelf", user_id: id, inviter_id: by, date, rank };
  return { _: "channelParticipant", user_id: id, date, rank };
}

/** In basic groups. */
export function tlGroupParticipant({
  id: user_id,
  role,
  rank,
  by: inviter_id,
  since: date,
}: ServerMember): Written<"ChatParticipant"> {
  if (role === "owner") return { _: "chatParticipantCreator", user_id, rank };
  const _ = role === "administrator" ? "chatParticipantAdmin" : "chatParticipant";
  return { _, user_id, inviter_id, date, rank };
}
