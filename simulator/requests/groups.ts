import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { chatPhoto } from "../content/pictures.ts";
import { asStored } from "../core/asStored.ts";
import { make } from "../core/make.ts";
import { local, ok, refuse, server } from "../core/requests.ts";
import { sayOwn } from "../state/arrive.ts";
import { Chat, supergroupChatId } from "../state/Chat.ts";
import { noteEvent } from "../state/events.ts";
import { leaveGroup } from "../state/leaveGroup.ts";
import { MessageStore } from "../state/MessageStore.ts";
import { leftStatus, memberOf, ordinaryMember, ownerStatus, setStatus, userIdOf } from "../state/members.ts";
import { blankChat } from "../state/openPrivateChat.ts";
import { photoOfFile } from "../state/photoOfInput.ts";
import { needOwner, needRight, ownStatus } from "../state/rights.ts";
import { setGroupPhoto } from "../state/setGroupPhoto.ts";
import type { World } from "../state/World.ts";
import { fromUser } from "../world/message.ts";
import { usernames } from "../world/people.ts";
import { isAdministrator } from "./messageActions.ts";
import { matches, userMatches } from "./users.ts";

const supergroupIdOf = (chat: Chat): number =>
  chat.record.type["@type"] === "chatTypeSupergroup"
    ? chat.record.type.supergroup_id
    : refuse(400, "Chat is not a supergroup");

const photoOfChat = (world: World, chat: Chat): td.chatPhoto | undefined =>
  chat.record.photo &&
  (chat.picture
    ? chatPhoto(world.files, chat.picture, world.now() - 86_400 * 90)
    : photoOfFile(chat.record.photo.big, world.now()));

const inviteLink = (world: World, chat: Chat, name = "", primary = true): td.chatInviteLink =>
  make<td.chatInviteLink>({
    "@type": "chatInviteLink",
    invite_link: `https://t.me/+${Math.abs(chat.id).toString(36)}Zelk${primary ? "" : name.length}`,
    name,
    creator_user_id: world.users.me,
    date: world.now() - 86_400,
    is_primary: primary,
  });

function supergroupInfoOf(world: World, chat: Chat): td.supergroupFullInfo {
  const group = world.chats.groupOf(chat) as td.supergroup;
  const rules = isAdministrator(group.status);
  const { list, count } = chat.members;
  return make<td.supergroupFullInfo>({
    "@type": "supergroupFullInfo",
    photo: photoOfChat(world, chat),
    description: chat.description,
    member_count: count,
    administrator_count: list.filter(({ status }) => isAdministrator(status)).length,
    banned_count: list.filter(({ status }) => status["@type"] === "chatMemberStatusBanned").length,
    linked_chat_id: chat.linkedChatId,
    slow_mode_delay: chat.slowMode,
    can_get_members: !group.is_channel || rules,
    can_set_sticker_set: rules,
    can_get_statistics: group.is_channel && rules,
    is_all_history_available: true,
    invite_link: rules ? inviteLink(world, chat) : undefined,
  });
}

function basicInfoOf(world: World, chat: Chat): td.basicGroupFullInfo {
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

function chatOfSupergroup(account: Account, id: number): Chat {
  return account.world.chats.find(supergroupChatId(id)) ?? refuse(400, "Supergroup not found");
}

/** Telegram lets nobody be in more groups and channels, unless they pay for it. */
const mostGroups = 500;

function needRoomForGroup({ chats }: World): void {
  const joined = [...chats.all].filter((chat) => chat.home && chats.groupOf(chat));
  if (joined.length >= mostGroups) refuse(400, "CHANNELS_TOO_MUCH");
}

let created = 0;

function createGroup(
  account: Account,
  title: string,
  kind: "basic" | "group" | "channel",
  people: readonly number[],
  options: { isForum?: boolean; description?: string } = {},
): Chat {
  const { world } = account;
  if (title.trim() === "") refuse(400, "Title must be non-empty");
  if (kind !== "basic") needRoomForGroup(world);
  created += 1;
  const id = (kind === "basic" ? 5_000 : 1_900_000_000) + created;
  const isBasic = kind === "basic";
  if (isBasic) {
    const member_count = people.length + 1;
    const group: td.basicGroup = {
      "@type": "basicGroup",
      id,
      member_count,
      status: ownerStatus,
      is_active: true,
      upgraded_to_supergroup_id: 0,
    };
    world.chats.basicGroups.set(id, group);
  } else {
    const group = make<td.supergroup>({
      "@type": "supergroup",
      id,
      date: account.now(),
      status: ownerStatus,
      member_count: 1,
      is_channel: kind === "channel",
      is_forum: options.isForum,
    });
    world.chats.supergroups.set(id, group);
  }
  const chat = new Chat(
    blankChat({
      id: isBasic ? -id : supergroupChatId(id),
      type: isBasic
        ? { "@type": "chatTypeBasicGroup", basic_group_id: id }
        : { "@type": "chatTypeSupergroup", supergroup_id: id, is_channel: kind === "channel" },
      title: title.trim(),
      can_be_deleted_for_all_users: true,
    }),
    new MessageStore(),
  );
  chat.description = options.description ?? "";
  chat.members = {
    count: people.length + 1,
    list: [
      memberOf(world.users.me, ownerStatus, account.now()),
      ...people.map((user) => memberOf(user, ordinaryMember, account.now(), world.users.me)),
    ],
  };
  world.chats.add(chat);
  sayOwn(
    world,
    chat,
    isBasic
      ? { "@type": "messageBasicGroupChatCreate", title: chat.record.title, member_user_ids: [...people] }
      : { "@type": "messageSupergroupChatCreate", title: chat.record.title },
  );
  return chat;
}

const noFailures: td.failedToAddMembers = { "@type": "failedToAddMembers", failed_to_add_members: [] };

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

function addPeople(account: Account, chat: Chat, userIds: readonly number[]): td.failedToAddMembers {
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

function chatOfLink(account: Account, link: string): Chat {
  const key = /[+=]([0-9a-z]+)Zelk/.exec(link)?.[1];
  for (const chat of account.world.chats.all) if (Math.abs(chat.id).toString(36) === key) return chat;
  return refuse(400, "INVITE_HASH_EXPIRED");
}

function usernameProblem(
  world: World,
  username: string,
): "USERNAME_INVALID" | "USERNAME_OCCUPIED" | undefined {
  if (!/^[a-z]\w{3,30}[a-z0-9]$/i.test(username)) return "USERNAME_INVALID";
  const isTaken = [...world.users.all, ...world.chats.supergroups.values()].some((one) =>
    one.usernames?.active_usernames.some((name) => name.toLowerCase() === username.toLowerCase()),
  );
  return isTaken ? "USERNAME_OCCUPIED" : undefined;
}

export const groupRequests = {
  ...local({
    getSupergroup: (account, { supergroup_id }) =>
      account.world.chats.supergroups.get(supergroup_id) ?? refuse(400, "Supergroup not found"),
    getBasicGroup: (account, { basic_group_id }) =>
      account.world.chats.basicGroups.get(basic_group_id) ?? refuse(400, "Group not found"),
    createSupergroupChat: (account, { supergroup_id }) =>
      account.world.chats.object(chatOfSupergroup(account, supergroup_id)),
    createBasicGroupChat: (account, { basic_group_id }) =>
      account.world.chats.object(account.world.chats.get(-basic_group_id)),
  }),

  ...server({
    getSupergroupFullInfo(account, { supergroup_id }) {
      const supergroup_full_info = supergroupInfoOf(account.world, chatOfSupergroup(account, supergroup_id));
      account.emit({ "@type": "updateSupergroupFullInfo", supergroup_id, supergroup_full_info });
      return supergroup_full_info;
    },

    getBasicGroupFullInfo(account, { basic_group_id }) {
      const basic_group_full_info = basicInfoOf(account.world, account.world.chats.get(-basic_group_id));
      account.emit({ "@type": "updateBasicGroupFullInfo", basic_group_id, basic_group_full_info });
      return basic_group_full_info;
    },

    getSupergroupMembers(account, { supergroup_id, filter, offset, limit }) {
      const query = filter && "query" in filter ? filter.query : "";
      const kind = kindOfFilter(filter?.["@type"]);
      const chat = chatOfSupergroup(account, supergroup_id);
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

    createNewBasicGroupChat(account, { user_ids, title }) {
      const chat = createGroup(account, title, "basic", user_ids);
      return { "@type": "createdBasicGroupChat", chat_id: chat.id, failed_to_add_members: noFailures };
    },

    createNewSupergroupChat: (account, { title, is_channel, is_forum, description }) =>
      account.world.chats.object(
        createGroup(account, title, is_channel ? "channel" : "group", [], { isForum: is_forum, description }),
      ),

    joinChat: (account, { chat_id }) => join(account, account.world.chats.get(chat_id)),
    joinChatByInviteLink: (account, { invite_link }) => join(account, chatOfLink(account, invite_link)),

    leaveChat(account, { chat_id }) {
      const chat = account.world.chats.get(chat_id);
      if (chat_id > 0) refuse(400, "Chat member status can't be changed in private chats");
      leaveGroup(account.world, chat);
      return ok;
    },

    checkChatInviteLink(account, { invite_link }) {
      const chat = chatOfLink(account, invite_link);
      const group = account.world.chats.groupOf(chat);
      return make<td.chatInviteLinkInfo>({
        "@type": "chatInviteLinkInfo",
        chat_id: chat.home ? chat.id : 0,
        type: {
          "@type": group?.is_channel
            ? "inviteLinkChatTypeChannel"
            : group
              ? "inviteLinkChatTypeSupergroup"
              : "inviteLinkChatTypeBasicGroup",
        },
        title: chat.record.title,
        photo: chat.record.photo,
        accent_color_id: chat.record.accent_color_id,
        description: chat.description,
        member_count: chat.members.count,
        member_user_ids: chat.members.list.slice(0, 4).map(({ member_id }) => userIdOf(member_id)),
        is_public: Boolean(group?.usernames),
      });
    },

    createChatInviteLink(account, { chat_id, name, expiration_date, member_limit, creates_join_request }) {
      const chat = account.world.chats.get(chat_id);
      needRight(account.world, chat, "can_invite_users", "manage chat invite link");
      return {
        ...inviteLink(account.world, chat, name, false),
        expiration_date,
        member_limit,
        creates_join_request,
      };
    },

    replacePrimaryChatInviteLink: (account, { chat_id }) =>
      inviteLink(account.world, account.world.chats.get(chat_id)),

    getChatInviteLinks(account, { chat_id, is_revoked }) {
      const links = is_revoked ? [] : [inviteLink(account.world, account.world.chats.get(chat_id))];
      return { "@type": "chatInviteLinks", total_count: links.length, invite_links: links };
    },

    setChatTitle(account, { chat_id, title }) {
      const chat = account.world.chats.get(chat_id);
      needRight(account.world, chat, "can_change_info", "change chat title");
      if (title.trim() === "") refuse(400, "Title must be non-empty");
      const old_title = chat.record.title;
      account.world.chats.change(chat, { title }, { "@type": "updateChatTitle", chat_id, title });
      sayOwn(account.world, chat, { "@type": "messageChatChangeTitle", title });
      noteEvent(account.world, chat, { "@type": "chatEventTitleChanged", old_title, new_title: title });
      return ok;
    },

    setChatDescription(account, { chat_id, description }) {
      const chat = account.world.chats.get(chat_id);
      needRight(account.world, chat, "can_change_info", "set chat description");
      noteEvent(account.world, chat, {
        "@type": "chatEventDescriptionChanged",
        old_description: chat.description,
        new_description: description,
      });
      chat.description = description;
      if (account.world.chats.groupOf(chat)) {
        const supergroup_full_info = supergroupInfoOf(account.world, chat);
        account.emit({
          "@type": "updateSupergroupFullInfo",
          supergroup_id: supergroupIdOf(chat),
          supergroup_full_info,
        });
      }
      return ok;
    },

    setChatPhoto(account, { chat_id, photo }) {
      const chat = account.world.chats.get(chat_id);
      needRight(account.world, chat, "can_change_info", "change chat photo");
      if (photo) return setGroupPhoto(account.world, chat, photo);
      account.world.chats.change(chat, { photo: undefined }, { "@type": "updateChatPhoto", chat_id });
      sayOwn(account.world, chat, { "@type": "messageChatDeletePhoto" });
      return ok;
    },

    setChatPermissions(account, { chat_id, permissions }) {
      const chat = account.world.chats.get(chat_id);
      needRight(account.world, chat, "can_restrict_members", "change chat permissions");
      const next = asStored<td.chatPermissions>(permissions);
      noteEvent(account.world, chat, {
        "@type": "chatEventPermissionsChanged",
        old_permissions: chat.record.permissions,
        new_permissions: next,
      });
      account.world.chats.change(
        chat,
        { permissions: next },
        { "@type": "updateChatPermissions", chat_id, permissions: next },
      );
      return ok;
    },

    setChatSlowModeDelay(account, { chat_id, slow_mode_delay }) {
      const chat = account.world.chats.get(chat_id);
      needRight(account.world, chat, "can_restrict_members", "change slow mode");
      noteEvent(account.world, chat, {
        "@type": "chatEventSlowModeDelayChanged",
        old_slow_mode_delay: chat.slowMode,
        new_slow_mode_delay: slow_mode_delay,
      });
      chat.slowMode = slow_mode_delay;
      account.world.chats.changeSupergroup(supergroupIdOf(chat), {
        is_slow_mode_enabled: slow_mode_delay > 0,
      });
      return ok;
    },

    setChatMessageAutoDeleteTime(account, { chat_id, message_auto_delete_time }) {
      const chat = account.world.chats.get(chat_id);
      const group = account.world.chats.groupOf(chat);
      if (group && !isAdministrator(group.status)) refuse(400, "Not enough rights");
      account.world.chats.change(
        chat,
        { message_auto_delete_time },
        { "@type": "updateChatMessageAutoDeleteTime", chat_id, message_auto_delete_time },
      );
      sayOwn(account.world, chat, {
        "@type": "messageChatSetMessageAutoDeleteTime",
        message_auto_delete_time,
        from_user_id: 0,
      });
      return ok;
    },

    toggleChatHasProtectedContent(account, { chat_id, has_protected_content }) {
      const chat = account.world.chats.get(chat_id);
      account.world.chats.change(
        chat,
        { has_protected_content },
        { "@type": "updateChatHasProtectedContent", chat_id, has_protected_content },
      );
      return ok;
    },

    checkChatUsername(account, { username }) {
      const problem = usernameProblem(account.world, username);
      if (problem === "USERNAME_INVALID") return { "@type": "checkChatUsernameResultUsernameInvalid" };
      return { "@type": problem ? "checkChatUsernameResultUsernameOccupied" : "checkChatUsernameResultOk" };
    },

    setSupergroupUsername(account, { supergroup_id, username }) {
      const { world } = account;
      const chat = chatOfSupergroup(account, supergroup_id);
      needOwner(world, chat, "change supergroup username");
      const old_username = world.chats.groupOf(chat)?.usernames?.editable_username ?? "";
      const problem = username && username !== old_username && usernameProblem(world, username);
      if (problem) refuse(400, problem);
      world.chats.changeSupergroup(supergroup_id, { usernames: usernames(username || undefined) });
      noteEvent(world, chat, { "@type": "chatEventUsernameChanged", old_username, new_username: username });
      return ok;
    },
    toggleSupergroupJoinToSendMessages(account, { supergroup_id, join_to_send_messages }) {
      const chat = chatOfSupergroup(account, supergroup_id);
      needRight(account.world, chat, "can_restrict_members", "change who can write");
      account.world.chats.changeSupergroup(supergroup_id, { join_to_send_messages });
      return ok;
    },
    toggleSupergroupJoinByRequest(account, { supergroup_id, join_by_request }) {
      const chat = chatOfSupergroup(account, supergroup_id);
      needRight(account.world, chat, "can_restrict_members", "change who can join");
      account.world.chats.changeSupergroup(supergroup_id, { join_by_request });
      return ok;
    },
    toggleSupergroupSignMessages(account, { supergroup_id, sign_messages, show_message_sender }) {
      account.world.chats.changeSupergroup(supergroup_id, { sign_messages, show_message_sender });
      return ok;
    },
    toggleSupergroupIsForum(account, { supergroup_id, is_forum, has_forum_tabs }) {
      account.world.chats.changeSupergroup(supergroup_id, { is_forum, has_forum_tabs });
      return ok;
    },
  }),
};
