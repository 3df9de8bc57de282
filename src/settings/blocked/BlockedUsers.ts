import { PagedList } from "../../base/PagedList.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

const pageSize = 100;

/** The ids of whom the user blocked, the newest first. */
export class BlockedUsers extends PagedList<number> {
  private offset = 0;
  private removals = 0;
  private readonly following;

  constructor(private readonly td: Pick<TdAccount, "query" | "updates">) {
    super();
    this.following = td.updates.listen((update) => {
      // A private chat has the id of its user.
      if (update["@type"] !== "updateChatBlockList" || update.chat_id <= 0) return;
      if (update.block_list?.["@type"] === "blockListMain") this.add(update.chat_id);
      else this.remove(update.chat_id);
    });
  }

  override dispose(): void {
    this.following.dispose();
    super.dispose();
  }

  /** Fails when Telegram refuses. */
  async unblock(userId: number): Promise<void> {
    const sender_id = { "@type": "messageSenderUser", user_id: userId } as const;
    await this.td.query({ "@type": "setMessageSenderBlockList", sender_id });
    this.remove(userId);
  }

  protected async loadPage() {
    const { offset, removals } = this;
    const { senders, total_count } = await this.td.query({
      "@type": "getBlockedMessageSenders",
      block_list: { "@type": "blockListMain" },
      offset,
      limit: pageSize,
    });
    // Those who follow moved up while the page was on its way: it may miss one of them, or name who isn't blocked.
    if (removals !== this.removals) return { items: [], isLast: false };
    this.offset = offset + senders.length;
    const ids = senders.flatMap((sender) => (sender["@type"] === "messageSenderUser" ? sender.user_id : []));
    const isLast = senders.length === 0 || this.offset >= total_count;
    return { items: ids.filter((id) => !this.items.includes(id)), isLast };
  }

  private add(userId: number): void {
    if (this.items.includes(userId)) return;
    this.items = [userId, ...this.items];
    this.notifyListeners();
  }

  private remove(userId: number): void {
    if (!this.items.includes(userId)) return;
    this.removals += 1;
    this.offset = Math.max(0, this.offset - 1);
    this.items = this.items.filter((id) => id !== userId);
    this.notifyListeners();
  }
}
