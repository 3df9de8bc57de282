import { TelegramError } from "../line/TelegramSession.ts";
import type { Read, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import type { Person } from "../world/Person.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { now } from "../world/time.ts";
import { peerSettings, tlChat, tlUser } from "../world/tlPeople.ts";
import type { Methods } from "./Methods.ts";

/** Users, groups and channels. */
export const people: Methods = {
  "users.getUsers": (account, { id }) => id.map((one) => tlUser(personOf(account, one), account.me)),
  "users.getFullUser": (account, { id }) => {
    const person = personOf(account, id);
    const chat = account.openChat("user", person.id);
    return {
      _: "users.userFull",
      full_user: {
        _: "userFull",
        id: person.id,
        folder_id: chat.folder || undefined,
        about: person.about,
        birthday: person.birthday,
        blocked: account.settings.blocked.includes(person.id),
        settings: peerSettings(person),
        notify_settings: notifySettings(chat),
        common_chats_count: 0,
        can_pin_message: true,
        phone_calls_available: true,
      },
      users: [tlUser(person, account.me)],
    };
  },
  "messages.getChats": (account) => ({ _: "messages.chats", chats: groupsOf(account).map(tlChat) }),
  "channels.getChannels": (account) => ({ _: "messages.chats", chats: groupsOf(account).map(tlChat) }),
  "messages.getFullChat": (account, { chat_id }) => {
    const chat = account.openChat("group", Number(chat_id));
    const [owner = account.me, ...members] = chat.info.members ?? [];
    return {
      _: "messages.chatFull",
      full_chat: {
        _: "chatFull",
        id: chat.id,
        folder_id: chat.folder || undefined,
        about: chat.info.about ?? "",
        participants: {
          _: "chatParticipants",
          chat_id: chat.id,
          version: 1,
          participants: [
            { _: "chatParticipantCreator", user_id: owner },
            ...members.map((user_id) => ({
              _: "chatParticipant" as const,
              user_id,
              inviter_id: owner,
              date: now(),
            })),
          ],
        },
        notify_settings: notifySettings(chat),
        available_reactions: { _: "chatReactionsAll" },
      },
    };
  },
  "channels.getFullChannel": (account, { channel }) => {
    const chat = account.chatOf(channel);
    return {
      _: "messages.chatFull",
      full_chat: {
        _: "channelFull",
        id: chat.id,
        folder_id: chat.folder || undefined,
        about: chat.info.about ?? "",
        participants_count: chat.info.memberCount ?? chat.info.members?.length ?? 120,
        can_view_participants: !chat.isBroadcast,
        read_inbox_max_id: chat.readInbox,
        read_outbox_max_id: chat.readOutbox,
        unread_count: account.unreadIn(chat).length,
        chat_photo: { _: "photoEmpty", id: 0 },
        notify_settings: notifySettings(chat),
        pts: chat.pts,
        available_reactions: { _: "chatReactionsAll" },
        pinned_msg_id: chat.messages.findLast(({ isPinned }) => isPinned)?.id,
        slowmode_seconds: chat.info.slowModeSeconds,
        linked_chat_id: chat.linked?.id,
        has_scheduled: chat.scheduled.length > 0,
      },
    };
  },
  "channels.getParticipants": (account, { channel }) => {
    const members = account.chatOf(channel).info.members ?? [account.me];
    return {
      _: "channels.channelParticipants",
      count: members.length,
      participants: members.map((id) => memberOf(account, account.chatOf(channel), id)),
    };
  },
  "channels.getParticipant": (account, { channel, participant }) => ({
    _: "channels.channelParticipant",
    participant: memberOf(account, account.chatOf(channel), account.chatOf(participant).id),
  }),
};

export const notifySettings = ({ mutedUntil }: ServerChat): Written<"PeerNotifySettings"> => ({
  _: "peerNotifySettings",
  mute_until: mutedUntil || undefined,
});

function memberOf(
  account: TelegramAccount,
  { info }: ServerChat,
  user_id: number,
): Written<"ChannelParticipant"> {
  const admin_rights = { _: "chatAdminRights", other: true } as const;
  if (user_id !== account.me) return { _: "channelParticipant", user_id, date: now() };
  if (info.isMine) return { _: "channelParticipantCreator", user_id, admin_rights };
  return { _: "channelParticipantSelf", user_id, inviter_id: user_id, date: now() };
}

const groupsOf = (account: TelegramAccount) => account.allChats.filter(({ kind }) => kind !== "user");

export function personOf(account: TelegramAccount, user: Read<"InputUser">): Person {
  const person = account.people.get(account.chatOf(user).id);
  if (!person) throw new TelegramError(400, "USER_ID_INVALID");
  return person;
}
