/*
 * Creates groups and channels, upgrades basic groups, and changes their titles, photos,
 * permissions, usernames and joining rules. A group lives in two places: its own record under the
 * group id, and a `Chat` whose id is derived from it, so both have to be kept in step. The changes
 * that need a right check it first, then change the world's chats, which carries the update for
 * the app. Many also say a service message in the chat or note an event for its log. What these
 * need of the old state must be read before the change.
 */
import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { asStored } from "../core/asStored.ts";
import { newId } from "../core/newId.ts";
import { local, ok, refuse, server } from "../core/requests.ts";
import { sayOwn } from "../state/arrive.ts";
import { Chat, supergroupChatId } from "../state/Chat.ts";
import { chatOfSupergroup } from "../state/chatOfSupergroup.ts";
import { noteEvent } from "../state/events.ts";
import { basicInfoOf, supergroupInfoOf } from "../state/groupInfos.ts";
import { MessageStore } from "../state/MessageStore.ts";
import { bannedStatus, isAdministrator, memberOf, ordinaryMember, ownerStatus } from "../state/members.ts";
import { canStayOut, newSupergroup } from "../state/newSupergroup.ts";
import { blankChat } from "../state/openPrivateChat.ts";
import { needOwner, needRight, ownStatus } from "../state/rights.ts";
import { setGroupPhoto } from "../state/setGroupPhoto.ts";
import type { World } from "../state/World.ts";
import { usernames } from "../world/people.ts";

/** Telegram lets nobody be in more groups and channels, unless they pay for it. */
const mostGroups = 500;

/**
 * Counts the chats that are in a list and have a supergroup record, so channels count and basic
 * groups don't. With 499 of them another one is let through, with 500 it is refused.
 */
function needRoomForGroup({ chats }: World): void {
  const joined = [...chats.all].filter((chat) => chat.home && chats.groupOf(chat));
  if (joined.length >= mostGroups) refuse(400, "CHANNELS_TOO_MUCH");
}

/** Above all groups that the world begins with. */
const firstNewGroup = 2_000_000_000;

/**
 * Makes the group record first, then the chat that refers to it, and then says the creation
 * message in it. The title and the room for another group are checked before anything is stored,
 * so a refusal leaves nothing behind. The user always becomes the owner.
 */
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
  const id = firstNewGroup + newId();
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
    // The count covers the owner alone, which fits because supergroups and channels are created
    // here with no `people`.
    const group = newSupergroup({
      id,
      date: account.now(),
      status: ownerStatus,
      member_count: 1,
      is_channel: kind === "channel",
      is_forum: options.isForum,
    });
    world.chats.supergroups.set(id, group);
  }
  // A basic group's chat id is its group id negated: group 2000000005 has chat -2000000005. The
  // requests that look up a chat by `-basic_group_id` rely on this.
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
  // The creator comes on top of the invited: two `people` give a count of 3 and a list of three.
  // The invited are entered as brought in by the user.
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

/** The old group stays behind, empty of everybody, and tells where they went. */
export function upgradeGroup(world: World, old: Chat): Chat {
  const { type, title, photo, permissions } = old.record;
  if (type["@type"] !== "chatTypeBasicGroup") return refuse(400, "Chat is not a basic group");
  // Since only the owner gets past this, the new supergroup can be given the owner status without
  // looking further.
  needOwner(world, old, "upgrade the group");
  const { basic_group_id } = type;
  // The supergroup gets an id of its own and doesn't reuse the basic group's, so both chats can
  // exist side by side.
  const supergroup_id = firstNewGroup + newId();
  const group = newSupergroup({
    id: supergroup_id,
    date: world.now(),
    status: ownerStatus,
    member_count: old.members.count,
  });
  world.chats.supergroups.set(supergroup_id, group);
  const chat = new Chat(
    blankChat({
      id: supergroupChatId(supergroup_id),
      type: { "@type": "chatTypeSupergroup", supergroup_id, is_channel: false },
      title,
      photo,
      permissions,
    }),
    new MessageStore(),
  );
  // Description, picture and members aren't part of `blankChat`, so they are carried over one by
  // one. The messages aren't: the new chat starts with an empty store.
  chat.description = old.description;
  chat.picture = old.picture;
  chat.members = old.members;
  world.chats.add(chat);
  // Done after the new chat is added, so that the id the old group now points to already leads
  // somewhere.
  world.chats.changeBasicGroup(basic_group_id, {
    status: bannedStatus,
    is_active: false,
    upgraded_to_supergroup_id: supergroup_id,
  });
  // The two messages point at each other, so the way from the old chat to the new one can be
  // followed in both directions.
  sayOwn(world, old, { "@type": "messageChatUpgradeTo", supergroup_id });
  sayOwn(world, chat, { "@type": "messageChatUpgradeFrom", title, basic_group_id });
  chat.keepLocal(Number.POSITIVE_INFINITY);
  // Takes the old chat out of the chat lists, but not out of the world, so its history can still
  // be opened.
  world.chats.move(old, null);
  return chat;
}

/**
 * Nobody ever fails to be added here, so one shared empty answer is enough.
 */
const noFailures: td.failedToAddMembers = { "@type": "failedToAddMembers", failed_to_add_members: [] };

function usernameProblem(
  world: World,
  username: string,
): "USERNAME_INVALID" | "USERNAME_OCCUPIED" | undefined {
  // A letter, then 3 to 30 letters, digits or underscores, then a letter or digit: 5 to 32
  // characters in all. "ab_cd" passes, while "abcd" is too short and "abcd_" ends wrongly.
  if (!/^[a-z]\w{3,30}[a-z0-9]$/i.test(username)) return "USERNAME_INVALID";
  // Users and supergroups share one set of names, and case doesn't count. The group that asks is
  // searched too, so a caller has to let its present name through by itself.
  const isTaken = [...world.users.all, ...world.chats.supergroups.values()].some((one) =>
    one.usernames?.active_usernames.some((name) => name.toLowerCase() === username.toLowerCase()),
  );
  return isTaken ? "USERNAME_OCCUPIED" : undefined;
}

export const groupRequests = {
  ...local({
    getSupergroup: (account, { supergroup_id }) =>
      account.world.chats.supergroups.get(supergroup_id) ?? refuse(400, "Supergroup not found"),
    createSupergroupChat: (account, { supergroup_id }) =>
      account.world.chats.object(chatOfSupergroup(account.world, supergroup_id)),
    // The minus turns the group id into the chat id, as `createGroup` assigns it.
    createBasicGroupChat: (account, { basic_group_id }) =>
      account.world.chats.object(account.world.chats.get(-basic_group_id)),
  }),

  ...server({
    getSupergroupFullInfo(account, { supergroup_id }) {
      const supergroup_full_info = supergroupInfoOf(
        account.world,
        chatOfSupergroup(account.world, supergroup_id),
      );
      // The app gets the full info twice, as an update and as the answer, both from the same
      // object, so they can't differ.
      account.emit({ "@type": "updateSupergroupFullInfo", supergroup_id, supergroup_full_info });
      return supergroup_full_info;
    },

    getBasicGroupFullInfo(account, { basic_group_id }) {
      const basic_group_full_info = basicInfoOf(account.world, account.world.chats.get(-basic_group_id));
      account.emit({ "@type": "updateBasicGroupFullInfo", basic_group_id, basic_group_full_info });
      return basic_group_full_info;
    },

    createNewBasicGroupChat(account, { user_ids, title }) {
      const chat = createGroup(account, title, "basic", user_ids);
      return { "@type": "createdBasicGroupChat", chat_id: chat.id, failed_to_add_members: noFailures };
    },

    createNewSupergroupChat: (account, { title, is_channel, is_forum, description }) =>
      account.world.chats.object(
        createGroup(account, title, is_channel ? "channel" : "group", [], { isForum: is_forum, description }),
      ),

    upgradeBasicGroupChatToSupergroupChat: (account, { chat_id }) =>
      account.world.chats.object(upgradeGroup(account.world, account.world.chats.get(chat_id))),

    setChatTitle(account, { chat_id, title }) {
      const chat = account.world.chats.get(chat_id);
      needRight(account.world, chat, "can_change_info", "change chat title");
      if (title.trim() === "") refuse(400, "Title must be non-empty");
      // Read before the change, because the event below needs both titles and the record then
      // holds only the new one.
      const old_title = chat.record.title;
      account.world.chats.change(chat, { title }, { "@type": "updateChatTitle", chat_id, title });
      sayOwn(account.world, chat, { "@type": "messageChatChangeTitle", title });
      noteEvent(account.world, chat, { "@type": "chatEventTitleChanged", old_title, new_title: title });
      return ok;
    },

    setChatPhoto(account, { chat_id, photo }) {
      const chat = account.world.chats.get(chat_id);
      needRight(account.world, chat, "can_change_info", "change chat photo");
      // A new photo is handled entirely by `setGroupPhoto`; what follows is only for taking the
      // photo away.
      if (photo) return setGroupPhoto(account.world, chat, photo);
      account.world.chats.change(chat, { photo: undefined }, { "@type": "updateChatPhoto", chat_id });
      sayOwn(account.world, chat, { "@type": "messageChatDeletePhoto" });
      return ok;
    },

    setChatPermissions(account, { chat_id, permissions }) {
      const chat = account.world.chats.get(chat_id);
      needRight(account.world, chat, "can_restrict_members", "change chat permissions");
      // Converted once, so that the event, the record and the update all carry the same
      // permissions.
      const next = asStored<td.chatPermissions>(permissions);
      // Noted before the change, unlike the title's event, because it reads the old permissions
      // straight from the record.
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

    setChatMessageAutoDeleteTime(account, { chat_id, message_auto_delete_time }) {
      const chat = account.world.chats.get(chat_id);
      // Only chats with a supergroup record ask for an administrator here. A private chat has none
      // and passes.
      const isGroup = account.world.chats.groupOf(chat) !== undefined;
      if (isGroup && !isAdministrator(ownStatus(account.world, chat))) refuse(400, "Not enough rights");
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

    checkChatUsername(account, { username }) {
      const problem = usernameProblem(account.world, username);
      // A malformed name is reported as such even if somebody has it, because the form is checked
      // before the search.
      if (problem === "USERNAME_INVALID") return { "@type": "checkChatUsernameResultUsernameInvalid" };
      return { "@type": problem ? "checkChatUsernameResultUsernameOccupied" : "checkChatUsernameResultOk" };
    },

    setSupergroupUsername(account, { supergroup_id, username }) {
      const { world } = account;
      const chat = chatOfSupergroup(account.world, supergroup_id);
      needOwner(world, chat, "change supergroup username");
      const old_username = world.chats.groupOf(chat)?.usernames?.editable_username ?? "";
      // An empty name, which means none, and the present name skip the check. Without the second
      // exception the group would find its own name and be told that it's occupied.
      const problem = username && username !== old_username && usernameProblem(world, username);
      if (problem) refuse(400, problem);
      // An empty name is handed on as undefined, so it isn't stored as a username with no letters.
      world.chats.changeSupergroup(supergroup_id, { usernames: usernames(username || undefined) });
      noteEvent(world, chat, { "@type": "chatEventUsernameChanged", old_username, new_username: username });
      return ok;
    },

    toggleSupergroupJoinToSendMessages(account, { supergroup_id, join_to_send_messages }) {
      const chat = chatOfSupergroup(account.world, supergroup_id);
      needRight(account.world, chat, "can_restrict_members", "change who can write");
      // Elsewhere TDLib takes it without an error, and nothing changes.
      const group = account.world.chats.groupOf(chat);
      // Applies only where `canStayOut` holds for the group. The answer is ok either way, so the
      // app can't tell from it whether the setting was taken.
      if (group && canStayOut(group))
        account.world.chats.changeSupergroup(supergroup_id, { join_to_send_messages });
      return ok;
    },

    toggleSupergroupJoinByRequest(account, { supergroup_id, join_by_request, guard_bot_user_id }) {
      const chat = chatOfSupergroup(account.world, supergroup_id);
      needRight(account.world, chat, "can_restrict_members", "change who can join");
      // Also when the rule is switched off, which then goes to Telegram without the bot.
      if (!guard_bot_user_id) refuse(400, "User not found");
      account.world.chats.changeSupergroup(supergroup_id, { join_by_request });
      return ok;
    },

    toggleSupergroupIsForum(account, { supergroup_id, is_forum, has_forum_tabs }) {
      account.world.chats.changeSupergroup(supergroup_id, { is_forum, has_forum_tabs });
      return ok;
    },
  }),
};
