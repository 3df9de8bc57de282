import type { Disposable } from "../../base/Disposable.ts";
import type { ChatStore } from "../../chats/store/ChatStore.ts";
import type { ChannelRow, FeedSource } from "./FeedSource.ts";

/** Certain channels, whichever lists they are in. */
export class GivenChannels implements FeedSource {
  private isAsked = false;

  constructor(
    private readonly store: ChatStore,
    private readonly chatIds: readonly number[],
  ) {}

  addListener(listener: () => void): Disposable {
    return this.store.addListener(listener);
  }

  get channels(): readonly ChannelRow[] {
    return this.chatIds.flatMap((chatId) => this.store.find(chatId) ?? []);
  }

  get knownDownTo(): number | undefined {
    return this.isAsked || this.channels.length === this.chatIds.length
      ? undefined
      : Number.POSITIVE_INFINITY;
  }

  async loadMore(): Promise<boolean> {
    await Promise.all(this.chatIds.map((chatId) => this.store.request(chatId)));
    this.isAsked = true;
    return true;
  }
}
