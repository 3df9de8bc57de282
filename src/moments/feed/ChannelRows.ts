import type { Disposable } from "../../base/Disposable.ts";
import type { ChatStore } from "../../chats/store/ChatStore.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import type { ChannelRow, FeedSource } from "./FeedSource.ts";

const pageSize = 100;
const lists = ["main", "archive"] as const;

/** All channels that the user joined, as the chat lists know them. */
export class ChannelRows implements FeedSource {
  private seen: readonly (readonly ChatSummary[])[] = [];
  private found: readonly ChannelRow[] = [];

  constructor(private readonly store: ChatStore) {}

  addListener(listener: () => void): Disposable {
    return this.store.addListener(listener);
  }

  get channels(): readonly ChannelRow[] {
    const rows = lists.map((list) => this.store.list(list));
    if (rows.some((list, index) => list !== this.seen[index])) {
      this.seen = rows;
      this.found = rows
        .flat()
        .filter(({ kind, isProxySponsored }) => kind === "channel" && !isProxySponsored);
    }
    return this.found;
  }

  get knownDownTo(): number | undefined {
    const ends = this.open.map((list) => {
      const last = this.store.list(list).findLast(({ isPinned }) => !isPinned);
      const order = list === "main" ? last?.mainOrder : last?.archiveOrder;
      return order === undefined ? Number.POSITIVE_INFINITY : Number(order >> 32n);
    });
    return ends.length === 0 ? undefined : Math.max(...ends);
  }

  async loadMore(): Promise<boolean> {
    const { knownDownTo } = this;
    const before = this.open.length;
    await Promise.all(this.open.map((list) => this.store.load(list, pageSize)));
    this.store.publish();
    return this.open.length < before || this.knownDownTo !== knownDownTo;
  }

  private get open() {
    return lists.filter((list) => !this.store.isComplete(list));
  }
}
