/*
 * Builds the full infos of supergroups and basic groups from what the chat and the world hold at
 * that moment. Nothing is kept between calls, so after a change the caller has to ask again and
 * send the new object. The price that goes into a supergroup's info is also the one that sending
 * checks a message against.
 */
import type * as td from "../../protocol/generated/td.ts";
import { chatPhoto } from "../content/pictures.ts";
import { make } from "../core/make.ts";
import type { Chat } from "./Chat.ts";
import { isAdministrator, userIdOf } from "./members.ts";
import { photoOfFile } from "./photoOfInput.ts";
import type { World } from "./World.ts";

/**
 * A primary link depends on the chat's id alone, in base 36, and so stays the same from call to
 * call; a secondary one ends in the length of its name, 5 for "Guest".
 */
export const inviteLink = (world: World, chat: Chat, name = "", primary = true): td.chatInviteLink =>
  make<td.chatInviteLink>({
    "@type": "chatInviteLink",
    invite_link: `https://t.me/+${Math.abs(chat.id).toString(36)}Zelk${primary ? "" : name.length}`,
    name,
    creator_user_id: world.users.me,
    date: world.now() - 86_400,
    is_primary: primary,
  });

/** How many Stars a message costs the user. */
export function priceIn(world: World, chat: Chat): number {
  // 0 for administrators, and where there is no supergroup or channel.
  const group = world.chats.groupOf(chat);
  return group && !isAdministrator(group.status) ? group.paid_message_star_count : 0;
}

const photoOfChat = (world: World, chat: Chat): td.chatPhoto | undefined =>
  chat.record.photo &&
  (chat.picture
    ? chatPhoto(world.files, chat.picture, world.now() - 86_400 * 90)
    : photoOfFile(chat.record.photo.big, world.now()));

export function supergroupInfoOf(world: World, chat: Chat): td.supergroupFullInfo {
  // Needs a supergroup or channel: without a group, reading its status on the next line throws.
  const group = world.chats.groupOf(chat) as td.supergroup;
  const rules = isAdministrator(group.status);
  const { list, count } = chat.members;
  // member_count is kept apart from the list, which also holds banned members. The slow mode's
  // rest is in seconds: with the next turn at 130 and now at 100 it is 30, and a turn that has
  // passed gives 0.
  return make<td.supergroupFullInfo>({
    "@type": "supergroupFullInfo",
    photo: photoOfChat(world, chat),
    description: chat.description,
    member_count: count,
    administrator_count: list.filter(({ status }) => isAdministrator(status)).length,
    banned_count: list.filter(({ status }) => status["@type"] === "chatMemberStatusBanned").length,
    linked_chat_id: chat.linkedChatId,
    slow_mode_delay: chat.slowMode,
    slow_mode_delay_expires_in: chat.slowMode > 0 ? Math.max(0, chat.ownTurn.next - world.now()) : 0,
    outgoing_paid_message_star_count: priceIn(world, chat),
    can_get_members: !group.is_channel || rules,
    can_set_sticker_set: rules,
    can_get_statistics: group.is_channel && rules,
    is_all_history_available: true,
    upgraded_from_basic_group_id: world.chats.predecessorOf(group.id)?.id ?? 0,
    invite_link: rules ? inviteLink(world, chat) : undefined,
  });
}

export function basicInfoOf(world: World, chat: Chat): td.basicGroupFullInfo {
  // With no creator in the list, creator_user_id becomes 0.
  const owner = chat.members.list.find(({ status }) => status["@type"] === "chatMemberStatusCreator");
  return make<td.basicGroupFullInfo>({
    "@type": "basicGroupFullInfo",
    photo: photoOfChat(world, chat),
    description: chat.description,
    creator_user_id: userIdOf(owner?.member_id),
    members: [...chat.members.list],
    invite_link: inviteLink(world, chat),
  });
}
