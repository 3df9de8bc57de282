/*
 * Decides what the user may do in a chat from the status they have there. needRight weighs that
 * status against administrator rights and the permissions of members, while needOwner accepts the
 * creator alone. Both refuse with 400 instead of returning a result, so a caller simply goes on if
 * they return.
 */
import type * as td from "../../protocol/generated/td.ts";
import { refuse } from "../core/requests.ts";
import type { Chat } from "./Chat.ts";
import { leftStatus } from "./members.ts";
import type { World } from "./World.ts";

type Right = Exclude<keyof td.chatAdministratorRights, "@type">;

/** What the user is in a group or channel. */
export function ownStatus(world: World, chat: Chat): td.ChatMemberStatus {
  const { type } = chat.record;
  if (type["@type"] === "chatTypeBasicGroup")
    return world.chats.basicGroups.get(type.basic_group_id)?.status ?? leftStatus;
  // Where no group is found the user counts as having left, and so has no rights.
  return world.chats.groupOf(chat)?.status ?? leftStatus;
}

/** As an administrator, or because all members may. */
function hasRight(world: World, chat: Chat, right: Right): boolean {
  const status = ownStatus(world, chat);
  const permissions = chat.record.permissions as Partial<Record<Right, boolean>>;
  // A channel's members get nothing from its permissions. A right that the permissions don't know
  // is undefined, and so not granted.
  const mayMembers = world.chats.groupOf(chat)?.is_channel ? false : permissions[right] === true;
  switch (status["@type"]) {
    case "chatMemberStatusCreator":
      return true;
    case "chatMemberStatusAdministrator":
      return status.rights[right] || mayMembers;
    case "chatMemberStatusMember":
      return mayMembers;
    // Restricted users end here too, whatever members may do.
    default:
      return false;
  }
}

export function needRight(world: World, chat: Chat, right: Right, forWhat: string): void {
  if (!hasRight(world, chat, right)) refuse(400, `Not enough rights to ${forWhat}`);
}

export function needOwner(world: World, chat: Chat, forWhat: string): void {
  if (ownStatus(world, chat)["@type"] !== "chatMemberStatusCreator")
    refuse(400, `Not enough rights to ${forWhat}`);
}
