import { PagedList, type PageStart } from "../../base/PagedList.ts";
import type { Account } from "../../models/Account.ts";
import { blockingOf } from "../../people/blockingOf.ts";

const pageSize = 100;

/** The ids of whom the user blocked, the newest first. */
export class BlockedUsers extends PagedList<number> {
  constructor(private readonly account: Pick<Account, "blocked" | "td">) {
    super();
    this.connections.add(
      account.td.updates.listen((update) => {
        const told = blockingOf(update);
        if (!told) return;
        // A channel isn't shown, but has its place in Telegram's list.
        if (told.id < 0) this.renew();
        else if (told.isBlocked) this.addFirst(told.id);
        else this.remove(told.id);
      }),
    );
  }

  /** Whom Telegram leaves blocked is there again then. */
  async unblock(userId: number): Promise<void> {
    await this.account.blocked.choose({ "@type": "messageSenderUser", user_id: userId }, false);
    this.remove(userId);
  }

  protected async loadPage({ offset }: PageStart) {
    const { senders, total_count } = await this.account.td.query({
      "@type": "getBlockedMessageSenders",
      block_list: { "@type": "blockListMain" },
      offset,
      limit: pageSize,
    });
    const { length } = senders;
    const items = senders.flatMap((sender) =>
      sender["@type"] === "messageSenderUser" ? [sender.user_id] : [],
    );
    return { items, length, isLast: length === 0 || offset + length >= total_count };
  }
}
