import type { Account } from "../../models/Account.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { MessagePages } from "../../records/MessagePages.ts";
import { searchChat } from "../../tdlib/searchChat.ts";
import { searchMessages } from "../../tdlib/searchMessages.ts";

const limit = 50;
const filter = { "@type": "searchMessagesFilterEmpty" } as const;
const chat_type_filter = { "@type": "searchMessagesChatTypeFilterChannel" } as const;

/** The posts that one question finds, in one channel, in some or in all: these are all when none is named. */
export function foundPosts(
  account: Pick<Account, "td" | "unwanted">,
  query: string,
  channelIds: readonly number[],
): MessagePages {
  const { td } = account;
  const [only, ...others] = channelIds;
  const ask = (start: string) =>
    only !== undefined && others.length === 0
      ? searchChat(td, { chat_id: only, query, limit, filter }, start)
      : searchMessages(td, { query, limit, filter, chat_type_filter }, start);
  const isMeant = ({ chatId, isService }: ChatMessage) =>
    !isService && (only === undefined || channelIds.includes(chatId ?? 0));
  return new MessagePages(account, ask, { isMeant });
}
