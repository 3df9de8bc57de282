import type { Account } from "../../models/Account.ts";
import { MessagePages } from "../../records/MessagePages.ts";
import { topicAddress } from "../model/topicAddress.ts";

const limit = 100;

/** All pinned messages of a chat or topic. */
export class PinnedPages extends MessagePages {
  constructor(account: Pick<Account, "td" | "unwanted">, chatId: number, topicId?: number) {
    super(account, async (start) => {
      const { messages, next_from_message_id } = await account.td.query({
        "@type": "searchChatMessages",
        chat_id: chatId,
        ...topicAddress(topicId),
        query: "",
        from_message_id: Number(start),
        offset: 0,
        limit,
        filter: { "@type": "searchMessagesFilterPinned" },
      });
      return { messages, next: next_from_message_id ? String(next_from_message_id) : "" };
    });
    this.connections.add(
      account.td.updates.listen((update) => {
        if (update["@type"] === "updateMessageIsPinned" && update.chat_id === chatId) this.renew();
      }),
    );
  }
}
