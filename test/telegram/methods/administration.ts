import { TelegramError } from "../line/TelegramSession.ts";
import type { Read, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { Administration } from "../world/Administration.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import type { ServerEvent } from "../world/ServerEvent.ts";
import type { AdminRights, Restrictions } from "../world/ServerMember.ts";
import { withUsername } from "./contacts.ts";
import { photoOfInput } from "./files.ts";
import type { Methods } from "./Methods.ts";

/** What a group or channel is and how one behaves there, as its administrators change it. */
export const administration: Methods = {
  "channels.editTitle": (account, { channel, title }) => {
    const chat = account.chatOf(channel);
    return change(account, chat, "change_info", (group) => group.rename(title), title !== chat.info.title);
  },
  "messages.editChatTitle": (account, { chat_id, title }) => {
    const chat = account.openChat("group", Number(chat_id));
    return change(account, chat, "change_info", (group) => group.rename(title), title !== chat.info.title);
  },
  "messages.editChatAbout": (account, { peer, about }) => {
    change(account, account.chatOf(peer), "change_info", (group) => group.describe(about));
    return true;
  },
  "channels.editPhoto": (account, { channel, photo }) =>
    change(account, account.chatOf(channel), "change_info", (group) =>
      group.setPhoto(photoOfInput(account, photo)),
    ),
  "messages.editChatPhoto": (account, { chat_id, photo }) =>
    change(account, account.openChat("group", Number(chat_id)), "change_info", (group) =>
      group.setPhoto(photoOfInput(account, photo)),
    ),
  "channels.checkUsername": (account, { username }) => !withUsername(account, username),
  "channels.updateUsername": (account, { channel, username }) => {
    const chat = account.chatOf(channel);
    if (chat.own?.role !== "owner") throw new TelegramError(400, "CHAT_ADMIN_REQUIRED");
    if (username && withUsername(account, username)) throw new TelegramError(400, "USERNAME_OCCUPIED");
    change(account, chat, "change_info", (group) => group.setUsername(username));
    return true;
  },

  "messages.editChatDefaultBannedRights": (account, { peer, banned_rights }) =>
    change(account, account.chatOf(peer), "ban_users", (group) => group.restrictAll(plain(banned_rights))),
  "channels.toggleSlowMode": (account, { channel, seconds }) =>
    change(account, account.chatOf(channel), "ban_users", (group) => group.slowDown(seconds)),
  "channels.togglePreHistoryHidden": (account, { channel, enabled }) =>
    change(account, account.chatOf(channel), "change_info", (group) => group.hideHistory(enabled)),
  "messages.toggleNoForwards": (account, { peer, enabled }) =>
    change(account, account.chatOf(peer), "change_info", (group) => group.protect(enabled)),
  "channels.toggleJoinToSend": (account, { channel, enabled }) => {
    const chat = account.chatOf(channel);
    const isNews = enabled !== Boolean(chat.info.isForMembersOnly);
    return change(account, chat, "ban_users", (group) => group.demandJoining(enabled), isNews);
  },
  "channels.toggleJoinRequest": (account, { channel, enabled }) => {
    const chat = account.chatOf(channel);
    const isNews = enabled !== Boolean(chat.info.asksFirst);
    return change(account, chat, "ban_users", (group) => group.askFirst(enabled), isNews);
  },
  "messages.setHistoryTTL": (account, { peer, period }) =>
    change(account, account.chatOf(peer), "change_info", (group) => group.deleteAfter(period)),

  "channels.getAdminLog": (account, { channel, q, events_filter, admins, max_id, limit }) => {
    const chat = account.chatOf(channel);
    if (!chat.own?.rights && chat.own?.role !== "owner") throw new TelegramError(400, "CHAT_ADMIN_REQUIRED");
    const actors = admins?.map((one) => account.chatOf(one).id);
    const fits = ({ id, actor, kind, action }: ServerEvent) =>
      (!Number(max_id) || id < Number(max_id)) &&
      (!actors?.length || actors.includes(actor)) &&
      (!events_filter || events_filter[kind]) &&
      JSON.stringify(action, (_, value) => (typeof value === "bigint" ? "" : value)).includes(q);
    const events = chat.log.filter(fits).reverse().slice(0, limit);
    return {
      _: "channels.adminLogResults",
      events: events.map(({ id, date, actor, action }) => ({
        _: "channelAdminLogEvent",
        id,
        date,
        user_id: actor,
        action,
      })),
    };
  },
};

/** What the user does; Telegram refuses it without the right, and when nothing changes. */
export function change(
  account: TelegramAccount,
  chat: ServerChat,
  right: keyof AdminRights,
  act: (group: Administration) => Written<"Update">[],
  isNews = true,
): Written<"Updates"> {
  if (!chat.mayI(right)) throw new TelegramError(400, "CHAT_ADMIN_REQUIRED");
  if (!isNews) throw new TelegramError(400, "CHAT_NOT_MODIFIED");
  return account.updates(...act(new Administration(account, chat, account.me)));
}

/** Only what is said in them. */
export const plain = ({ _, until_date, ...restrictions }: Read<"ChatBannedRights">): Restrictions =>
  restrictions;
