import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { ChatModelServices } from "../../chat/model/ChatModelServices.ts";
import type { Account } from "../../models/Account.ts";
import { layoutChange } from "../../navigation/layoutChange.ts";
import type { PageEntry } from "../../navigation/Navigator.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import { TopicFeed } from "./TopicFeed.ts";

/** So many stay open: who goes back to a topic finds everything as they left it. */
const mostOpen = 6;

/** Forums whose view is gone, by chat: it may come back in another layout of the window, or with its tab. */
const left = perAccount((_: Account) => new Map<number, ForumFeeds>());
const longestAbsence = 60_000;

interface Chat {
  readonly chatId: number;
  readonly title: string;
}

/** The feeds of one forum, and which of them is shown. */
export class ForumFeeds extends ChangeNotifier {
  /** The one that was used last comes last. */
  private feeds: readonly TopicFeed[] = [];
  private shown: TopicFeed;
  private isStarted = false;
  private absence: ReturnType<typeof setTimeout> | undefined;
  /** Where they are shown. */
  private page: PageEntry | null = null;

  private constructor(
    private readonly chat: Chat,
    topicId: number | undefined,
    private readonly account: Account,
    private readonly services: ChatModelServices,
  ) {
    super();
    this.shown = this.feedOf(topicId);
  }

  /** Those that were left just now, or new ones. */
  static open(
    chat: Chat,
    topicId: number | undefined,
    account: Account,
    services: ChatModelServices,
    page: PageEntry | null,
  ): ForumFeeds {
    const known = left(account).get(chat.chatId);
    left(account).delete(chat.chatId);
    const feeds = known ?? new ForumFeeds(chat, topicId, account, services);
    const isSamePage = layoutChange.isRunning || (page?.page && page === feeds.page);
    if (!isSamePage) feeds.shown = feeds.feedOf(topicId);
    feeds.page = page;
    clearTimeout(feeds.absence);
    return feeds;
  }

  /** The view is there. */
  start(): void {
    this.isStarted = true;
    for (const feed of this.feeds) feed.open();
  }

  get current(): TopicFeed {
    return this.shown;
  }

  /** Without an id, that of all topics. */
  select(topicId: number | undefined): void {
    this.shown = this.feedOf(topicId);
    this.notifyListeners();
  }

  feedOf(topicId: number | undefined): TopicFeed {
    const known = this.feeds.find((feed) => feed.topicId === topicId);
    const feed = known ?? new TopicFeed(this.account, this.services, this.chat, topicId);
    this.feeds = [...this.feeds.filter((other) => other !== feed), feed];
    if (this.isStarted) feed.open();
    const spare = this.feeds.find((other) => other !== this.shown && !other.model.isOccupied);
    if (this.feeds.length > mostOpen && spare && spare !== feed) {
      this.feeds = this.feeds.filter((other) => other !== spare);
      spare.dispose();
    }
    return feed;
  }

  /** The view is gone. */
  leave(): void {
    const { account, chat } = this;
    const others = left(account);
    others.get(chat.chatId)?.dispose();
    others.set(chat.chatId, this);
    this.absence = setTimeout(() => {
      if (others.get(chat.chatId) !== this) return;
      others.delete(chat.chatId);
      this.dispose();
    }, longestAbsence);
  }

  override dispose(): void {
    for (const feed of this.feeds) feed.dispose();
    super.dispose();
  }
}
