/*
 * Handles blocking of users and reports of chats. Blocking takes effect at once through block,
 * which keeps the set of blocked users, the chat's block list and the shown profile in step; the
 * server is asked afterwards, and a refusal runs block again with the earlier state. Reporting
 * stores nothing: each call answers from the option and text it is given, so the caller repeats it
 * with more until the result is Ok.
 */
import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { mixed, ok, refuse, server } from "../core/requests.ts";
import { toBase64 } from "../media/bytes.ts";
import { userIdOf } from "../state/members.ts";
import { fromUser } from "../world/message.ts";
import { tellProfile } from "./users.ts";

/**
 * Option ids are the encoded names, so a chosen option is recognized by encoding the name again
 * and comparing.
 */
const id = (text: string) => toBase64(new TextEncoder().encode(text));
const option = (name: string, text: string): td.reportOption => ({
  "@type": "reportOption",
  id: id(name),
  text,
});

const reasons = [option("spam", "Spam"), option("violence", "Violence"), option("other", "Something else")];
const kindsOfSpam = [option("spam-ads", "Unwanted advertising"), option("spam-fraud", "Fraud")];

/** Who has no chat is only told of by their profile. */
function block(account: Account, user: number, block_list: td.BlockList | undefined): void {
  const { users, chats } = account.world;
  if (block_list) users.blocked.add(user);
  else users.blocked.delete(user);
  const chat = chats.find(user);
  if (chat) chats.change(chat, { block_list }, { "@type": "updateChatBlockList", chat_id: user, block_list });
  // The profile is told of only when it has been shown in full before.
  if (users.shownFull.has(user)) tellProfile(account, user);
}

const safetyOnTheServer = server({
  getBlockedMessageSenders(account, { offset, limit }) {
    // A set keeps the order of insertion, so the reverse puts the latest blocked first.
    const all = [...account.world.users.blocked].reverse();
    return {
      "@type": "messageSenders",
      total_count: all.length,
      senders: all.slice(offset, offset + Math.min(limit, 100)).map(fromUser),
    };
  },

  /** Telegram asks for a reason first, and for some reasons once more. */
  reportChat({ world }, { chat_id, option_id, text }) {
    if (!world.chats.get(chat_id).record.can_be_reported) refuse(400, "Chat can't be reported");
    if (!option_id)
      return { "@type": "reportChatResultOptionRequired", title: "What is wrong?", options: reasons };
    // Spam leads to a second list. Its options match none of the tests here and end the report, as
    // "violence" does at once.
    if (option_id === id("spam")) {
      return { "@type": "reportChatResultOptionRequired", title: "What kind of spam?", options: kindsOfSpam };
    }
    if (option_id === id("other") && !text)
      return { "@type": "reportChatResultTextRequired", option_id, is_optional: false };
    return { "@type": "reportChatResultOk" };
  },
});

export const safetyRequests = {
  ...safetyOnTheServer,
  ...mixed({
    /** TDLib answers before it asks Telegram. What is refused, it only tells as what holds. */
    setMessageSenderBlockList(account, { sender_id, block_list }) {
      const user = userIdOf(sender_id);
      const list: td.BlockList | undefined = block_list && { "@type": block_list["@type"] };
      // Must be read before block changes the set, or a refusal would restore the new state.
      const wasBlocked = account.world.users.blocked.has(user);
      block(account, user, list);
      // Not awaited, so ok is returned before the server has answered.
      account.askServer("setMessageSenderBlockList").catch(() => {
        block(account, user, wasBlocked ? { "@type": "blockListMain" } : undefined);
        tellProfile(account, user);
      });
      return ok;
    },
  }),
};
