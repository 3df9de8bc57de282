import { TelegramError } from "../line/TelegramSession.ts";
import type { Read, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { Administration } from "../world/Administration.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { isInside } from "../world/ServerMember.ts";
import { tlUser } from "../world/tlPeople.ts";
import { change, plain } from "./administration.ts";
import type { Methods } from "./Methods.ts";

/** Who comes into a group or channel, goes, and rises there. */
export const members: Methods = {
  "channels.createChannel": (account, { title, about, megagroup }) => {
    const info = { title, about, isMegagroup: megagroup };
    const chat = account.openChat("channel", account.nextNumber(), info, [account.me]);
    return made(account, chat, { _: "messageActionChannelCreate", title });
  },
  "channels.inviteToChannel": (account, { channel, users }) => add(account, account.chatOf(channel), users),
  "messages.addChatUser": (account, { chat_id, user_id }) => {
    const chat = account.openChat("group", Number(chat_id));
    // Who left a basic group can come back, but not who was removed.
    if (account.chatOf(user_id).id !== account.me || chat.own?.role !== "left")
      return add(account, chat, [user_id]);
    const updates = account.updates(...new Administration(account, chat, account.me).add(account.me));
    return { _: "messages.invitedUsers", updates };
  },
  "channels.editBanned": (account, { channel, participant, banned_rights }) => {
    const chat = account.chatOf(channel);
    const { id } = account.chatOf(participant);
    if (chat.members.get(id)?.role === "owner") throw new TelegramError(400, "USER_ADMIN_INVALID");
    const restrictions = plain(banned_rights);
    return change(account, chat, "ban_users", (group) => {
      if (restrictions.view_messages) return group.remove(id);
      return group.restrict(id, Object.values(restrictions).some(Boolean) ? restrictions : undefined);
    });
  },
  "messages.deleteChatUser": (account, { chat_id, user_id }) => {
    const chat = account.openChat("group", Number(chat_id));
    const { id } = account.chatOf(user_id);
    return id === account.me
      ? leave(account, chat)
      : change(account, chat, "ban_users", (group) => group.remove(id));
  },
  "channels.editAdmin": (account, { channel, user_id, admin_rights: { _, ...rights }, rank }) => {
    const { id } = account.chatOf(user_id);
    const isAny = Object.values(rights).some(Boolean);
    return change(account, account.chatOf(channel), "add_admins", (group) =>
      isAny ? group.promote(id, rights, rank) : group.demote(id),
    );
  },
  "channels.joinChannel": (account, { channel }) => {
    const chat = account.chatOf(channel);
    if (isInside(chat.own)) throw new TelegramError(400, "USER_ALREADY_PARTICIPANT");
    if (chat.own?.role === "removed") throw new TelegramError(400, "USER_BANNED_IN_CHANNEL");
    if (chat.info.asksFirst) throw new TelegramError(400, "INVITE_REQUEST_SENT");
    const updates = account.updates(...new Administration(account, chat, account.me).join());
    return { _: "messages.chatInviteJoinResultOk", updates };
  },
  "channels.leaveChannel": (account, { channel }) => leave(account, account.chatOf(channel)),
  "messages.getFutureChatCreatorAfterLeave": (account, { peer }) => {
    const { inside, me } = account.chatOf(peer);
    const others = inside.filter(({ id }) => id !== me);
    const heir = others.find(({ role }) => role === "administrator") ?? others[0];
    const person = heir && account.people.get(heir.id);
    return person ? tlUser(person, me) : { _: "userEmpty", id: 0 };
  },
  "channels.deleteParticipantHistory": (account, { channel, participant }) => {
    const chat = account.chatOf(channel);
    if (!chat.mayI("delete_messages")) throw new TelegramError(400, "CHAT_ADMIN_REQUIRED");
    const { writerId } = account.chatOf(participant);
    const ids = chat.messages.filter(({ from }) => from === writerId).map(({ id }) => id);
    account.recordRemoval(chat, ids);
    return { _: "messages.affectedHistory", pts: chat.pts, pts_count: ids.length, offset: 0 };
  },
};

function add(
  account: TelegramAccount,
  chat: ServerChat,
  users: Read<"Vector<InputUser>">,
): Written<"messages.InvitedUsers"> {
  const ids = users.map((user) => account.chatOf(user).id);
  const isThere = (id: number) => isInside(chat.members.get(id));
  if (ids.every(isThere)) throw new TelegramError(400, "USER_ALREADY_PARTICIPANT");
  const isShy = (id: number) => account.people.get(id)?.isShy;
  const willing = ids.filter((id) => !isShy(id) && !isThere(id));
  const updates = change(account, chat, "invite_users", (group) =>
    willing.length > 0 ? group.add(...willing) : [],
  );
  const missing_invitees = ids.filter(isShy).map((user_id) => ({ _: "missingInvitee", user_id }) as const);
  return { _: "messages.invitedUsers", updates, missing_invitees };
}

function leave(account: TelegramAccount, chat: ServerChat): Written<"Updates"> {
  if (!isInside(chat.own)) throw new TelegramError(400, "USER_NOT_PARTICIPANT");
  return account.updates(...new Administration(account, chat, account.me).leave());
}

function made(
  account: TelegramAccount,
  chat: ServerChat,
  action: Written<"MessageAction">,
): Written<"Updates"> {
  const from = chat.isBroadcast ? -chat.id : account.me;
  const message = account.addMessage(chat, from, "", { action });
  chat.readInbox = message.id;
  return account.updates(
    // The library wants to find one that it never sent.
    { _: "updateMessageID", id: message.id, random_id: account.nextNumber() },
    account.recordNew(chat, message),
  );
}
