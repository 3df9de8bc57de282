import { TypedSearch } from "../../../base/TypedSearch.ts";
import type { Account } from "../../../models/Account.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { MessagePages } from "../../../records/MessagePages.ts";

/** Looks for music in all chats of an account while the user types. */
export class AudioSearch extends TypedSearch<ChatMessage> {
  constructor(account: Pick<Account, "td" | "unwanted">) {
    const find = async (query: string, offset: string) => {
      const { messages, next_offset: next } = await account.td.query({
        "@type": "searchMessages",
        query,
        offset,
        limit: 50,
        filter: { "@type": "searchMessagesFilterAudio" },
        min_date: 0,
        max_date: 0,
      });
      return { messages, next };
    };
    super(
      (query) =>
        new MessagePages(
          account,
          (start) => find(query, start),
          ({ music }) => music !== undefined,
        ),
    );
  }
}
