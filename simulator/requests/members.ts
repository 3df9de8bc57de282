import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { asStored } from "../core/asStored.ts";
import { local, ok, refuse, server } from "../core/requests.ts";
import { sayOwn } from "../state/arrive.ts";
import type { Chat } from "../state/Chat.ts";
import { chatOfSupergroup } from "../state/chatOfSupergroup.ts";
import { noteEvent } from "../state/events.ts";
import {
  isAdministrator,
  leftStatus,
  memberOf,
  ordinaryMember,
  ownerStatus,
  setStatus,
  userIdOf,
} from "../state/members.ts";
import { needRight, ownStatus } from "../state/rights.ts";
import type { World } from "../state/World.ts";
import { fromUser } from "../world/message.ts";
import { chatOfLink } from "./inviteLinks.ts";
import { matches, userMatches } from "./users.ts";

type Kind = "all" | "administrators" | "contacts" | "banned" | "restricted" | "bots";

/** Those of whom the account knows more than that they are there. */
function knownMembers(world: World, chat: Chat, kind: Kind, query = ""): td.chatMember[] {
  return chat.members.list.filter(({ member_id, status }) => {
    const user = world.users.find(userIdOf(member_id));
    if (query && !(user && userMatches(world, user, query))) return false;
    const isBanned = status["@type"] === "chatMemberStatusBanned";
    switch (kind) {
      case "administrators":
        return isAdministrator(status);
      case "contacts":
        return !isBanned && user?.is_contact === true;
      case "banned":
        return isBanned;
      case "restricted":
        return status["@type"] === "chatMemberStatusRestricted";
      case "bots":
        return user?.type["@type"] === "userTypeBot";
      default:
        return !isBanned;
    }
  });
}

function membersOf(
  world: World,
  chat: Chat,
  { kind, query, offset, limit }: { kind: Kind; query: string; offset: number; limit: number },
): td.chatMembers {
  const { is_channel } = world.chats.groupOf(chat) ?? {};
  const status = ownStatus(world, chat);
  if (status["@type"] === "chatMemberStatusBanned") refuse(400, "CHANNEL_PRIVATE");
  if (is_channel && !isAdministrator(status)) refuse(400, "Member list is inaccessible");
  if (kind === "banned" && !isAdministrator(status)) refuse(400, "CHAT_ADMIN_REQUIRED");
  const known = knownMembers(world, chat, kind, query);
  const crowd = kind === "all" ? chat.crowd : null;
  const fits = (name: string) => !query || matches(name, query);
  const members = known.slice(offset, offset + limit);
  const start = Math.max(0, offset - known.length);
  return {
    "@type": "chatMembers",
    total_count: known.length + (crowd?.count(fits) ?? 0),
    members: [...members, ...(crowd?.find(fits, start, limit - members.length) ?? [])],
  };
}

const kindOfFilter = (type: string | undefined): Kind =>
  (/(Administrators|Contacts|Banned|Restricted|Bots)$/.exec(type ?? "")?.[1]?.toLowerCase() ?? "all") as Kind;

/** People whom Telegram doesn't let everybody add. */
function failureOf(world: World, user_id: number): td.failedToAddMember | undefined {
  const { invites } = world.users.profile(user_id);
  return (
    invites && {
      "@type": "failedToAddMember",
      user_id,
      premium_would_allow_invite: invites === "premium",
      premium_required_to_send_messages: false,
    }
  );
}

export function addPeople(account: Account, chat: Chat, userIds: readonly number[]): td.failedToAddMembers {
  const { world } = account;
  needRight(world, chat, "can_invite_users", "invite members to the chat");
  const failed = userIds.flatMap((id) => failureOf(world, id) ?? []);
  const isThere = (id: number) =>
    chat.members.list.some(
      ({ member_id, status }) => userIdOf(member_id) === id && status["@type"] !== "chatMemberStatusBanned",
    );
  const added = userIds.filter((id) => !isThere(id) && !failed.some(({ user_id }) => user_id === id));
  for (const user_id of added) {
    setStatus(world, chat, world.users.get(user_id).id, ordinaryMember);
    noteEvent(world, chat, { "@type": "chatEventMemberInvited", user_id, status: ordinaryMember });
  }
  if (added.length > 0) sayOwn(world, chat, { "@type": "messageChatAddMembers", member_user_ids: added });
  return { "@type": "failedToAddMembers", failed_to_add_members: failed };
}

function changeMember(account: Account, chatId: number, userId: number, status: td.ChatMemberStatus): void {
  const { world } = account;
  const chat = world.chats.get(chatId);
  const old = chat.members.list.find(({ member_id }) => userIdOf(member_id) === userId)?.status;
  const old_status = old ?? ordinaryMember;
  if (userId === world.users.me) {
    if (status["@type"] !== "chatMemberStatusLeft") refuse(400, "Can't change own status");
    setStatus(world, chat, userId, status);
    return;
  }
  if (old_status["@type"] === "chatMemberStatusCreator") refuse(400, "Not enough rights to change the owner");
  const isAboutAdmin = isAdministrator(old_status) || isAdministrator(status);
  needRight(
    world,
    chat,
    isAboutAdmin ? "can_promote_members" : "can_restrict_members",
    "restrict/unrestrict chat member",
  );
  setStatus(world, chat, userId, status);
  noteEvent(
    world,
    chat,
    isAdministrator(status)
      ? { "@type": "chatEventMemberPromoted", user_id: userId, old_status, new_status: status }
      : {
          "@type": "chatEventMemberRestricted",
          member_id: fromUser(userId),
          old_status,
          new_status: status,
        },
  );
}

function join(account: Account, chat: Chat): td.ChatJoinResult {
  const { world } = account;
  const group = world.chats.groupOf(chat);
  if (group?.join_by_request) return { "@type": "chatJoinResultRequestSent" };
  const isOwner = group?.status["@type"] === "chatMemberStatusCreator";
  setStatus(world, chat, world.users.me, isOwner ? ownerStatus : ordinaryMember);
  world.chats.move(chat, "main");
  return { "@type": "chatJoinResultSuccess", chat_id: chat.id };
}

/** TDLib keeps them. */
export const administratorRequests = local({
  getChatAdministrators(account, { chat_id }) {
    const found = knownMembers(account.world, account.world.chats.get(chat_id), "administrators");
    return {
      "@type": "chatAdministrators",
      administrators: found.map(({ member_id, status, tag }) => ({
        "@type": "chatAdministrator",
        user_id: userIdOf(member_id),
        custom_title: tag,
        is_owner: status["@type"] === "chatMemberStatusCreator",
        can_be_edited: false,
      })),
    };
  },
});

/** Who belongs to groups and channels, comes in and is put out. */
export const memberRequests = server({
  getSupergroupMembers(account, { supergroup_id, filter, offset, limit }) {
    const query = filter && "query" in filter ? filter.query : "";
    const kind = kindOfFilter(filter?.["@type"]);
    const chat = chatOfSupergroup(account.world, supergroup_id);
    return membersOf(account.world, chat, { kind, query, offset, limit: Math.min(limit, 200) });
  },

  searchChatMembers(account, { chat_id, query, limit, filter }) {
    const kind = kindOfFilter(filter?.["@type"]);
    return membersOf(account.world, account.world.chats.get(chat_id), { kind, query, offset: 0, limit });
  },

  getChatMember(account, { chat_id, member_id }) {
    const chat = account.world.chats.get(chat_id);
    const user = userIdOf(member_id);
    return (
      chat.members.list.find((member) => userIdOf(member.member_id) === user) ??
      memberOf(account.world.users.get(user).id, leftStatus, 0)
    );
  },

  setChatMemberStatus(account, { chat_id, member_id, status }) {
    changeMember(account, chat_id, userIdOf(member_id), asStored<td.ChatMemberStatus>(status));
    return ok;
  },

  banChatMember(account, { chat_id, member_id, banned_until_date }) {
    changeMember(account, chat_id, userIdOf(member_id), {
      "@type": "chatMemberStatusBanned",
      banned_until_date,
    });
    return ok;
  },

  addChatMember(account, { chat_id, user_id }) {
    return addPeople(account, account.world.chats.get(chat_id), [user_id]);
  },

  addChatMembers(account, { chat_id, user_ids }) {
    const chat = account.world.chats.get(chat_id);
    const group = account.world.chats.groupOf(chat);
    if (!group) refuse(400, "Can't add several members at once to a basic group");
    if (user_ids.length > (group.is_channel ? 100 : 20)) refuse(400, "USERS_TOO_MUCH");
    return addPeople(account, chat, user_ids);
  },

  joinChat: (account, { chat_id }) => join(account, account.world.chats.get(chat_id)),
  joinChatByInviteLink: (account, { invite_link }) => join(account, chatOfLink(account, invite_link)),
});
