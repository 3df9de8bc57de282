import { TypedSearch } from "../../../base/TypedSearch.ts";
import type { Account } from "../../../models/Account.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { MessagePages } from "../../../records/MessagePages.ts";
import { searchMessages } from "../../../tdlib/searchMessages.ts";

const common = { limit: 50, filter: { "@type": "searchMessagesFilterAudio" } } as const;

/** Looks for music in all chats of an account while the user types. */
export class AudioSearch extends TypedSearch<ChatMessage> {
  constructor(account: Pick<Account, "td" | "unwanted">) {
    const isMeant = ({ music }: ChatMessage) => music !== undefined;
    super(
      (query) =>
        new MessagePages(account, (start) => searchMessages(account.td, { ...common, query }, start), {
          isMeant,
        }),
    );
  }
}
