import { TypedSearch } from "../../base/TypedSearch.ts";
import type { Account } from "../../models/Account.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { MessagePages } from "../../records/MessagePages.ts";
import { searchChat } from "../../tdlib/searchChat.ts";
import { topicAddress } from "../model/topicAddress.ts";

const pageSize = 50;

/** Searches one chat for what is typed, and goes on to older messages. */
export class ChatSearch extends TypedSearch<ChatMessage> {
  constructor(account: Pick<Account, "td" | "unwanted">, chatId: number, topicId?: number) {
    const place = { chat_id: chatId, ...topicAddress(topicId), limit: pageSize };
    const filter = { "@type": "searchMessagesFilterEmpty" } as const;
    super(
      (query) =>
        new MessagePages(account, (start) => searchChat(account.td, { ...place, query, filter }, start)),
    );
  }
}
