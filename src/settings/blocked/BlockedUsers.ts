import type { Disposable } from "../../base/Disposable.ts";
import { PagedList } from "../../base/PagedList.ts";
import { Removals } from "../../base/Removals.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

const pageSize = 100;

/** Whom the user lets write again. */
export const unblocking = perAccount((_: TdAccount) => new Removals());

/** The ids of whom the user blocked, the newest first. */
export class BlockedUsers extends PagedList<number> {
  private readonly following: Disposable;

  constructor(private readonly td: TdAccount) {
    super(unblocking(td));
    this.following = td.updates.listen((update) => {
      // A private chat has the id of its user.
      if (update["@type"] !== "updateChatBlockList" || update.chat_id <= 0) return;
      if (update.block_list?.["@type"] === "blockListMain") this.addFirst(update.chat_id);
      else this.remove(update.chat_id);
    });
  }

  override dispose(): void {
    this.following.dispose();
    super.dispose();
  }

  /** Fails when Telegram refuses. */
  unblock(userId: number): Promise<void> {
    const sender_id = { "@type": "messageSenderUser", user_id: userId } as const;
    const request = this.td.query({ "@type": "setMessageSenderBlockList", sender_id });
    return unblocking(this.td).remove(userId, request);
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
