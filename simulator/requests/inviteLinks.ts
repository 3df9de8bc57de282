/*
 * Makes invite links and finds the chat that belongs to one. Nothing is stored for a link: the
 * chat's id is written into it, so finding the chat means comparing that part with the ids of all
 * chats.
 */
import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { make } from "../core/make.ts";
import { refuse, server } from "../core/requests.ts";
import type { Chat } from "../state/Chat.ts";
import { inviteLink } from "../state/groupInfos.ts";
import { userIdOf } from "../state/members.ts";
import { needRight } from "../state/rights.ts";

export function chatOfLink(account: Account, link: string): Chat {
  // The id without its sign, in base 36, between "+" or "=" and the ending: chat -2000 is found by
  // "+1jkZelk". A link of another form gives no key, matches no chat and is refused as expired.
  const key = /[+=]([0-9a-z]+)Zelk/.exec(link)?.[1];
  for (const chat of account.world.chats.all) if (Math.abs(chat.id).toString(36) === key) return chat;
  return refuse(400, "INVITE_HASH_EXPIRED");
}

export const inviteLinkRequests = server({
  checkChatInviteLink(account, { invite_link }) {
    const chat = chatOfLink(account, invite_link);
    const group = account.world.chats.groupOf(chat);
    // A chat id of 0 tells the app that the user isn't in the chat yet, though title and members
    // can be shown already.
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
    // The request's own limits come after the spread, so they win over those of the made link.
    return {
      ...inviteLink(account.world, chat, name, false),
      expiration_date,
      member_limit,
      creates_join_request,
    };
  },
});
