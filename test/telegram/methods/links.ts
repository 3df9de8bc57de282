import { TelegramError } from "../line/TelegramSession.ts";
import { previewOf } from "../world/previewOf.ts";
import { tlChat } from "../world/tlPeople.ts";
import type { Methods } from "./Methods.ts";

/** What links lead to. */
export const links: Methods = {
  "messages.checkChatInvite": (account, { hash }) => {
    const chat = account.allChats.find(({ info }) => info.invitation === hash);
    if (!chat) throw new TelegramError(400, "INVITE_HASH_EXPIRED");
    if (!chat.info.hasLeft) return { _: "chatInviteAlready", chat: tlChat(chat) };
    const { title, about, members = [] } = chat.info;
    return {
      _: "chatInvite",
      channel: chat.kind === "channel",
      broadcast: chat.isBroadcast,
      megagroup: chat.info.isMegagroup,
      title,
      about,
      photo: { _: "photoEmpty", id: 0 },
      participants_count: members.length,
      color: 1,
    };
  },
  "messages.importChatInvite": (account, { hash }) => {
    const chat = account.allChats.find(({ info }) => info.invitation === hash);
    if (!chat) throw new TelegramError(400, "INVITE_HASH_EXPIRED");
    chat.info.hasLeft = false;
    const updates = account.updates({ _: "updateChannel", channel_id: chat.id });
    return { _: "messages.chatInviteJoinResultOk", updates };
  },
  "messages.getWebPagePreview": (account, { message }) => ({
    _: "messages.webPagePreview",
    media: previewOf(account, message) ?? { _: "messageMediaEmpty" },
  }),
  "channels.exportMessageLink": (account, { channel, id }) => {
    const { info, id: channelId } = account.chatOf(channel);
    const link = `https://t.me/${info.username ?? `c/${channelId}`}/${id}`;
    return { _: "exportedMessageLink", link, html: "" };
  },
  "help.getDeepLinkInfo": () => ({ _: "help.deepLinkInfoEmpty" }),
};
