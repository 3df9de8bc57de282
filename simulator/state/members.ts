/*
 * Defines the statuses that members can be given, tells who counts as present or as an
 * administrator, and changes a member's status. setStatus replaces the chat's member list and
 * count together, then passes the count on to the supergroup or basic group. When the change
 * concerns the user, their own status goes with it, and the rights checks read it from there.
 */
import type * as td from "../../protocol/generated/td.ts";
import { make } from "../core/make.ts";
import { fromUser } from "../world/message.ts";
import type { Chat } from "./Chat.ts";
import type { World } from "./World.ts";

export const ordinaryMember: td.ChatMemberStatus = {
  "@type": "chatMemberStatusMember",
  member_until_date: 0,
};
/**
 * An owner who leaves a supergroup keeps this status with is_member set to false.
 */
export const ownerStatus: td.chatMemberStatusCreator = {
  "@type": "chatMemberStatusCreator",
  is_anonymous: false,
  is_member: true,
};
export const bannedStatus: td.ChatMemberStatus = { "@type": "chatMemberStatusBanned", banned_until_date: 0 };
/** Runs a group, but neither restricts its members nor makes administrators. */
export const helperStatus: td.ChatMemberStatus = {
  "@type": "chatMemberStatusAdministrator",
  can_be_edited: false,
  rights: make<td.chatAdministratorRights>({
    "@type": "chatAdministratorRights",
    can_manage_chat: true,
    can_change_info: true,
    can_delete_messages: true,
    can_invite_users: true,
    can_pin_messages: true,
    can_manage_topics: true,
  }),
};
export const leftStatus: td.ChatMemberStatus = { "@type": "chatMemberStatusLeft" };

export const memberOf = (
  user: number,
  status: td.ChatMemberStatus,
  date: number,
  inviter = 0,
): td.chatMember =>
  make<td.chatMember>({
    "@type": "chatMember",
    member_id: fromUser(user),
    joined_chat_date: date,
    inviter_user_id: inviter,
    status,
  });

/**
 * 0 for a sender that is a chat, and for none at all.
 */
export const userIdOf = (sender: { readonly "@type": string } | undefined): number =>
  sender?.["@type"] === "messageSenderUser" ? (sender as td.messageSenderUser).user_id : 0;

export const isAdministrator = (status: td.ChatMemberStatus | undefined) =>
  status?.["@type"] === "chatMemberStatusCreator" || status?.["@type"] === "chatMemberStatusAdministrator";

/**
 * is_member decides where the status has it, so an owner who left isn't there although still the
 * owner.
 */
export const isThere = (status: td.ChatMemberStatus) =>
  "is_member" in status
    ? status.is_member
    : !["chatMemberStatusLeft", "chatMemberStatusBanned"].includes(status["@type"]);

/** Gives somebody a place in a group, or takes it; the group's counts and the user's own status follow. */
export function setStatus(world: World, chat: Chat, user: number, status: td.ChatMemberStatus): void {
  const { list, count } = chat.members;
  // Somebody who isn't listed may still be taken from the crowd. Whoever is in neither is new,
  // joins now and has the user as inviter.
  const old = list.find(({ member_id }) => userIdOf(member_id) === user) ?? chat.crowd?.take(user);
  const was = old !== undefined && isThere(old.status);
  const others = list.filter((member) => member !== old);
  const member = old ? { ...old, status } : memberOf(user, status, world.now(), world.users.me);
  // Banned and restricted members stay listed even when they aren't there; those who left drop
  // out.
  const isKept = isThere(status) || /Banned|Restricted/.test(status["@type"]);
  // The count moves only when presence does: a promotion adds 1 and takes 1, a ban of a present
  // member takes 1, and lifting the ban of an absent one to "left" changes nothing.
  chat.members = {
    count: count + Number(isThere(status)) - Number(was),
    list: isKept ? [...others, member] : others,
  };
  const { type } = chat.record;
  const member_count = chat.members.count;
  const own = user === world.users.me ? { status } : {};
  if (type["@type"] === "chatTypeSupergroup")
    world.chats.changeSupergroup(type.supergroup_id, { member_count, ...own });
  if (type["@type"] === "chatTypeBasicGroup")
    world.chats.changeBasicGroup(type.basic_group_id, { member_count, ...own });
}
