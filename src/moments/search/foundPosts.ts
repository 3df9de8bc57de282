import type { Account } from "../../models/Account.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { MessagePages } from "../../records/MessagePages.ts";
import { searchChat } from "../../tdlib/searchChat.ts";

const limit = 50;

/** The posts that one question finds, in one channel, in some or in all: these are all when none is named. */
export function foundPosts(
  account: Pick<Account, "td" | "unwanted">,
  query: string,
  channelIds: readonly number[],
): MessagePages {
  const { td } = account;
  const [only, ...others] = channelIds;
  const isOne = only !== undefined && others.length === 0;
  const filter = { "@type": "searchMessagesFilterEmpty" } as const;
  const askAll = async (offset: string) => {
    const { messages, next_offset: next } = await td.query({
      "@type": "searchMessages",
      query,
      offset,
      limit,
      chat_type_filter: { "@type": "searchMessagesChatTypeFilterChannel" },
      min_date: 0,
      max_date: 0,
    });
    return { messages, next };
  };
  const ask = (start: string) =>
    isOne ? searchChat(td, { chat_id: only, query, limit, filter }, start) : askAll(start);
  const isMeant = ({ chatId, isService }: ChatMessage) =>
    !isService && (only === undefined || channelIds.includes(chatId ?? 0));
  return new MessagePages(account, ask, isMeant);
}
