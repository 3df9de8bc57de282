import type { chatEvent } from "../../../protocol/generated/td.ts";
import { PagedList, type PageStart } from "../../base/PagedList.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

const pageSize = 50;

/** What was done in a group or channel lately, the newest first. */
export class EventLog extends PagedList<chatEvent> {
  constructor(
    private readonly td: Pick<TdAccount, "query">,
    private readonly chatId: number,
  ) {
    super();
  }

  protected async loadPage({ next: oldest }: PageStart) {
    const { events } = await this.td.query({
      "@type": "getChatEventLog",
      chat_id: this.chatId,
      from_event_id: oldest || "0",
      limit: pageSize,
    });
    const items = events.filter(({ id }) => !oldest || BigInt(id) < BigInt(oldest));
    return { items, next: items.at(-1)?.id, isLast: items.length === 0 };
  }
}
