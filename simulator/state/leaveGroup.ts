import type * as td from "../../protocol/generated/td.ts";
import { forgetUnreadable } from "./access.ts";
import type { Chat } from "./Chat.ts";
import { leftStatus, ownerStatus, setStatus, userIdOf } from "./members.ts";
import type { World } from "./World.ts";

const isOwner = (status: td.ChatMemberStatus | undefined) => status?.["@type"] === "chatMemberStatusCreator";

/** Who owns a group once the user is gone; undefined unless the user owns it now and isn't alone. */
export function heirOf(world: World, chat: Chat): number | undefined {
  const { me } = world.users;
  const { list } = chat.members;
  if (!isOwner(list.find(({ member_id }) => userIdOf(member_id) === me)?.status)) return undefined;
  const others = list.filter(({ member_id }) => userIdOf(member_id) !== me);
  const heir = others.find(({ status }) => status["@type"] === "chatMemberStatusAdministrator") ?? others[0];
  return heir && userIdOf(heir.member_id);
}

/**
 * The user leaves, or is put out when `status` says so. A supergroup waits some days for its owner to come back; a basic
 * group has a new one at once.
 */
export function leaveGroup(world: World, chat: Chat, status = leftStatus): void {
  const { me } = world.users;
  const keepsIt = isOwner(world.chats.groupOf(chat)?.status);
  const heir = keepsIt ? undefined : heirOf(world, chat);
  setStatus(world, chat, me, keepsIt ? { ...ownerStatus, is_member: false } : status);
  if (heir) setStatus(world, chat, heir, ownerStatus);
  world.chats.move(chat, null);
  forgetUnreadable(world, chat);
}
