import { TelegramError } from "../line/TelegramSession.ts";
import type { Read } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { tlBotInfo } from "../world/BotRole.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import {
  isLeader,
  rightsOf,
  type ServerMember,
  tlGroupParticipant,
  tlParticipant,
} from "../world/ServerMember.ts";
import { tlPeerStories } from "../world/ServerStory.ts";
import { now } from "../world/time.ts";
import { tlChat } from "../world/tlPeople.ts";
import { tlInvitation } from "./invitations.ts";
import type { Methods } from "./Methods.ts";
import { notifySettings } from "./people.ts";
import { mayBeChannel, senderIn } from "./senders.ts";

/** What groups and channels are, and who belongs to them. */
export const groups: Methods = {
  "messages.getChats": (account) => ({ _: "messages.chats", chats: groupsOf(account).map(tlChat) }),
  "channels.getChannels": (account) => ({ _: "messages.chats", chats: groupsOf(account).map(tlChat) }),
  "messages.getFullChat": (account, { chat_id }) => {
    const chat = account.openChat("group", Number(chat_id));
    const participants = chat.inside.map(tlGroupParticipant);
    return {
      _: "messages.chatFull",
      full_chat: {
        _: "chatFull",
        ...commonOf(chat),
        participants: { _: "chatParticipants", chat_id: chat.id, version: chat.version, participants },
        chat_photo: chat.info.photo,
      },
    };
  },
  "channels.getAdminedPublicChannels": (account) => ({
    _: "messages.chats",
    chats: account.allChats.filter(({ info, own }) => info.username && own?.role === "owner").map(tlChat),
  }),
  "channels.getFullChannel": (account, { channel }) => {
    const chat = account.chatOf(channel);
    if (chat.own?.role === "removed") throw new TelegramError(400, "CHANNEL_PRIVATE");
    const { info, linked, inside, predecessor } = chat;
    const isAdministrator = chat.own !== undefined && isLeader(chat.own);
    return {
      _: "messages.chatFull",
      full_chat: {
        _: "channelFull",
        ...commonOf(chat),
        participants_count: chat.memberCount ?? inside.length,
        admins_count: isAdministrator ? inside.filter(isLeader).length : undefined,
        can_view_participants: isAdministrator || !(chat.isBroadcast || info.hidesMembers),
        participants_hidden: info.hidesMembers,
        default_send_as: mayBeChannel(chat) ? senderIn(account, chat).peer : undefined,
        can_set_username: chat.own?.role === "owner",
        can_delete_channel: chat.own?.role === "owner",
        hidden_prehistory: info.hidesHistory,
        read_inbox_max_id: chat.readInbox,
        read_outbox_max_id: chat.readOutbox,
        unread_count: account.unreadIn(chat).length,
        chat_photo: info.photo ?? { _: "photoEmpty", id: 0 },
        pts: chat.pts,
        bot_info: inside.flatMap(({ id }) => tlBotInfo(account.people.get(id)!) ?? []),
        stories: chat.stories.length > 0 ? tlPeerStories(chat) : undefined,
        slowmode_seconds: info.slowModeSeconds || undefined,
        slowmode_next_send_date: chat.slowModeEnd > now() ? chat.slowModeEnd : undefined,
        linked_chat_id: linked?.id,
        migrated_from_chat_id: predecessor?.id,
        migrated_from_max_id: predecessor?.newest?.id,
      },
    };
  },
  "channels.getParticipants": (account, { channel, filter, offset, limit }) => {
    const chat = account.chatOf(channel);
    const all = chooseMembers(account, chat, filter);
    const isAll = filter._ === "channelParticipantsRecent";
    return {
      _: "channels.channelParticipants",
      count: isAll ? (chat.memberCount ?? all.length) : all.length,
      participants: all.slice(offset, offset + limit).map((one) => tlParticipant(one, account.me)),
    };
  },
  "channels.getParticipant": (account, { channel, participant }) => {
    const member = account.chatOf(channel).members.get(account.chatOf(participant).id);
    if (!member) throw new TelegramError(400, "USER_NOT_PARTICIPANT");
    return { _: "channels.channelParticipant", participant: tlParticipant(member, account.me) };
  },
};

const groupsOf = (account: TelegramAccount) => account.allChats.filter(({ kind }) => kind !== "user");

const commonOf = (chat: ServerChat) =>
  ({
    id: chat.id,
    about: chat.info.about ?? "",
    folder_id: chat.folder || undefined,
    notify_settings: notifySettings(chat),
    available_reactions: { _: "chatReactionsAll" },
    pinned_msg_id: chat.messages.findLast(({ isPinned }) => isPinned)?.id,
    has_scheduled: chat.scheduled.length > 0,
    ttl_period: chat.info.autoDeleteSeconds || undefined,
    // Members may add others, but don't learn the link.
    exported_invite:
      chat.own && rightsOf(chat.own).invite_users ? tlInvitation(chat, chat.permanentInvitation) : undefined,
  }) as const;

function chooseMembers(
  account: TelegramAccount,
  { members, inside }: ServerChat,
  filter: Read<"ChannelParticipantsFilter">,
): readonly ServerMember[] {
  const words = "q" in filter ? (filter.q ?? "").toLowerCase() : "";
  const isMeant = ({ id }: ServerMember) => {
    const { firstName = "", lastName = "", username = "" } = account.people.get(id) ?? {};
    return `${firstName} ${lastName} ${username}`.toLowerCase().includes(words);
  };
  const all = [...members.values()].filter(isMeant);
  switch (filter._) {
    case "channelParticipantsAdmins":
      return inside.filter(isLeader);
    case "channelParticipantsKicked":
      return all.filter(({ role }) => role === "removed");
    case "channelParticipantsBanned":
      return all.filter(({ restrictions }) => restrictions);
    case "channelParticipantsBots":
      return inside.filter(({ id }) => account.people.get(id)?.bot);
    case "channelParticipantsContacts":
      return inside.filter((one) => isMeant(one) && account.people.get(one.id)?.isContact);
    default:
      return inside.filter(isMeant);
  }
}
