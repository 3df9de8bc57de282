import { TelegramError } from "../line/TelegramSession.ts";
import type { Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { Administration } from "../world/Administration.ts";
import type { Invitation, ServerChat } from "../world/ServerChat.ts";
import { isInside } from "../world/ServerMember.ts";
import { now } from "../world/time.ts";
import { tlChat } from "../world/tlPeople.ts";
import type { Methods } from "./Methods.ts";

/** Links that lead into groups and channels. */
export const invitations: Methods = {
  "messages.exportChatInvite": (account, query) => {
    const chat = account.chatOf(query.peer);
    if (!chat.mayI("invite_users")) throw new TelegramError(400, "CHAT_ADMIN_REQUIRED");
    const invitation = {
      hash: `invitation${account.nextNumber()}`,
      asksFirst: query.request_needed,
      date: now(),
    };
    chat.invitations.push(invitation);
    return tlInvitation(chat, invitation);
  },
  "messages.checkChatInvite": (account, { hash }) => {
    const { chat, asksFirst } = find(account, hash);
    if (isInside(chat.own)) return { _: "chatInviteAlready", chat: tlChat(chat) };
    return {
      _: "chatInvite",
      channel: chat.kind === "channel",
      broadcast: chat.isBroadcast,
      megagroup: chat.info.isMegagroup,
      request_needed: asksFirst,
      title: chat.info.title,
      about: chat.info.about,
      photo: chat.info.photo ?? { _: "photoEmpty", id: 0 },
      participants_count: chat.memberCount ?? chat.inside.length,
      color: 1,
    };
  },
  "messages.importChatInvite": (account, { hash }) => {
    const { chat, asksFirst } = find(account, hash);
    if (asksFirst) throw new TelegramError(400, "INVITE_REQUEST_SENT");
    const owner = chat.inside.find(({ role }) => role === "owner")?.id;
    const updates = account.updates(...new Administration(account, chat, account.me).join(owner));
    return { _: "messages.chatInviteJoinResultOk", updates };
  },
};

const linkOf = (hash: string) => `https://t.me/+${hash}`;

export const tlInvitation = (
  chat: ServerChat,
  { hash, date, asksFirst }: Invitation,
): Written<"ExportedChatInvite"> => ({
  _: "chatInviteExported",
  link: linkOf(hash),
  admin_id: chat.me,
  date,
  permanent: hash === chat.permanentInvitation.hash,
  request_needed: asksFirst,
});

function find(account: TelegramAccount, hash: string) {
  for (const chat of account.allChats) {
    const all = [chat.permanentInvitation, ...chat.invitations];
    const invitation = all.find((one) => one.hash === hash);
    if (invitation) return { chat, ...invitation };
  }
  throw new TelegramError(400, "INVITE_HASH_EXPIRED");
}
