import type { Disposable } from "../../base/Disposable.ts";
import { PagedList } from "../../base/PagedList.ts";
import { renewHits } from "../../chats/search/renewHits.ts";
import type { MessageHit } from "../../chats/search/SearchHit.ts";
import { SearchHit } from "../../chats/search/SearchHit.ts";
import type { Account } from "../../models/Account.ts";
import { followMessages } from "../../records/followMessages.ts";
import { TDParse } from "../../records/TDParse.ts";

const pageSize = 50;

/** The posts that one question finds, in one channel, in some or in all. */
export class FoundPosts extends PagedList<MessageHit> {
  private nextOffset = "";
  private lastId = 0;
  private readonly changes: Disposable;

  constructor(
    private readonly account: Pick<Account, "chats" | "td" | "unwanted">,
    private readonly query: string,
    /** All when it is empty. */
    private readonly channelIds: readonly number[],
  ) {
    super();
    this.changes = followMessages(account.td.updates, (renew) => {
      const items = renewHits(this.items, renew, account.chats);
      if (items === this.items) return;
      this.items = items;
      this.notifyListeners();
    });
  }

  override dispose(): void {
    this.changes.dispose();
    super.dispose();
  }

  protected async loadPage() {
    const [only, ...others] = this.channelIds;
    const page = await (only !== undefined && others.length === 0 ? this.askChannel(only) : this.askAll());
    const wanted = page.messages.filter(
      (message) =>
        !message.isService &&
        !this.account.unwanted.has(message) &&
        (only === undefined || this.channelIds.includes(message.chatId ?? 0)),
    );
    const items = wanted.map((message) => {
      const chatId = message.chatId ?? 0;
      return SearchHit.message(message, chatId, this.account.chats.find(chatId));
    });
    return { items, isLast: page.isLast };
  }

  private async askAll() {
    const found = await this.account.td.query({
      "@type": "searchMessages",
      query: this.query,
      offset: this.nextOffset,
      limit: pageSize,
      chat_type_filter: { "@type": "searchMessagesChatTypeFilterChannel" },
      min_date: 0,
      max_date: 0,
    });
    this.nextOffset = found.next_offset;
    return { messages: TDParse.messages(found), isLast: found.next_offset === "" };
  }

  private async askChannel(chat_id: number) {
    const found = await this.account.td.query({
      "@type": "searchChatMessages",
      chat_id,
      query: this.query,
      from_message_id: this.lastId,
      offset: 0,
      limit: pageSize,
    });
    this.lastId = found.next_from_message_id;
    return { messages: TDParse.messages(found), isLast: this.lastId === 0 };
  }
}
