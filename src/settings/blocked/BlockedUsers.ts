import type { Disposable } from "../../base/Disposable.ts";
import { PagedList } from "../../base/PagedList.ts";
import { blockingOf } from "../../people/blockingOf.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

const pageSize = 100;

/** The ids of whom the user blocked, the newest first. */
export class BlockedUsers extends PagedList<number> {
  private readonly following: Disposable;

  constructor(private readonly td: TdAccount) {
    super();
    this.following = td.updates.listen((update) => {
      const told = blockingOf(update);
      if (told?.isBlocked) this.addFirst(told.userId);
      else if (told) this.remove(told.userId);
    });
  }

  override dispose(): void {
    this.following.dispose();
    super.dispose();
  }

  /** Whom Telegram leaves blocked is there again then. */
  async unblock(userId: number): Promise<void> {
    const sender_id = { "@type": "messageSenderUser", user_id: userId } as const;
    await this.td.query({ "@type": "setMessageSenderBlockList", sender_id });
    this.remove(userId);
  }

  protected async loadPage(offset: number) {
    const { senders, total_count } = await this.td.query({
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
