import type * as td from "../../../protocol/generated/td.ts";
import { messageIdStep } from "../../tdlib/messageIdStep.ts";
import { TdError } from "../../tdlib/TdError.ts";
import { untilAnswered } from "../../tdlib/untilAnswered.ts";
import { TopicNews } from "./TopicNews.ts";
import { TopicTable } from "./TopicTable.ts";

const pageLimit = 100;
/** How long somebody who looks at the list waits for the server before they see what is known. */
const patience = 1500;
/** Several things may happen to a topic at once: it is asked for once. */
const refreshDelay = 500;

/** Asks Telegram for the topics of a forum: all of them, as often as a view opens, or one. */
export abstract class LoadedTopics extends TopicTable {
  /** The first answer is on its way, and still worth waiting for. */
  isLoading = false;
  /** The last attempt was refused. */
  hasFailed = false;
  /** Why. */
  error: unknown;
  /** Every topic of the forum is known. */
  isComplete = false;
  /** The line was down since the topics were asked for: others may have written meanwhile. */
  isOutdated = false;
  /** Of others TDLib told the name and nothing else. */
  private readonly answered = new Set<number>();
  private readonly refreshing = new Map<number, ReturnType<typeof setTimeout>>();
  private running: Promise<void> | undefined;
  protected readonly news = new TopicNews(this, (topicId) => this.refresh(topicId));

  /** All are known now. */
  protected abstract goOn(): void;
  /** Telegram doesn't have it any more. */
  protected abstract lose(topicId: number): void;

  /** All are here as Telegram has them. */
  get isCurrent(): boolean {
    return this.isComplete && !this.isOutdated && !this.running;
  }

  /** Resolves when all topics are here, or when Telegram refused. Without a network that may be never. */
  load(): Promise<void> {
    this.running ??= this.loadAll().finally(() => {
      this.running = undefined;
    });
    return this.running;
  }

  /** Asks once more: an answer that is under way may be older than what happened now. */
  async loadAnew(): Promise<void> {
    if (!this.isComplete && !this.running) return;
    await this.running;
    await this.load();
  }

  /** Resolves when those that somebody wrote in last are here, or take too long: a forum may have thousands. */
  async whenBegun(): Promise<void> {
    if (!this.isLoading) return;
    await new Promise<void>((resolve) => {
      const following = this.addListener(() => {
        if (this.isLoading) return;
        following.dispose();
        resolve();
      });
    });
  }

  /** Resolves when the topics are as Telegram has them, or can't be had. After a break they are told later than messages. */
  async whenRenewed(): Promise<void> {
    while (this.running) await this.running;
    if (this.isOutdated) await this.load();
  }

  /** The line is there again. */
  outdate(): void {
    this.isOutdated = this.isComplete;
  }

  /** Resolves when all of the topic is known; false when Telegram refuses. Without a network that may be never. */
  async whenKnown(topicId: number): Promise<boolean> {
    if (!this.isKnown(topicId)) await this.request(topicId);
    return this.isKnown(topicId);
  }

  /** Later than `refreshDelay` nobody else asks. A new topic is missed only among all others. */
  refresh(topicId: number): void {
    if (this.refreshing.has(topicId) || !(this.isComplete || this.told.has(topicId))) return;
    this.refreshing.set(
      topicId,
      setTimeout(() => void this.request(topicId), refreshDelay),
    );
  }

  override dispose(): void {
    for (const timer of this.refreshing.values()) clearTimeout(timer);
    super.dispose();
  }

  isKnown(topicId: number): boolean {
    return this.told.has(topicId) && this.answered.has(topicId);
  }

  override forget(topicId: number): void {
    this.answered.delete(topicId);
    super.forget(topicId);
  }

  private async request(forum_topic_id: number): Promise<void> {
    clearTimeout(this.refreshing.get(forum_topic_id));
    this.refreshing.delete(forum_topic_id);
    const topic = { chat_id: this.chatId, forum_topic_id };
    try {
      const answer = untilAnswered(
        () => this.account.td.query({ "@type": "getForumTopic", ...topic }),
        () => !this.isDisposed,
      );
      this.take(...(await this.news.during(answer.then((one) => [one]))));
    } catch (error) {
      // That it was deleted TDLib doesn't tell by itself.
      if (error instanceof TdError && (error.code === 404 || /not a forum$/.test(error.message)))
        this.lose(forum_topic_id);
    }
  }

  private async loadAll(): Promise<void> {
    const wasOutdated = this.isOutdated;
    this.isLoading = !this.isComplete;
    this.isOutdated = false;
    this.hasFailed = false;
    this.notifyListeners();
    const impatience = setTimeout(() => this.stopWaiting(), patience);
    try {
      await this.loadPages();
    } catch (error) {
      this.hasFailed = true;
      this.error = error;
      this.isOutdated ||= wasOutdated;
    } finally {
      clearTimeout(impatience);
      this.stopWaiting();
    }
  }

  private stopWaiting(): void {
    this.isLoading = false;
    this.publish();
  }

  private async loadPages(): Promise<void> {
    const { chatId: chat_id } = this;
    const { td } = this.account;
    const found = new Set<number>();
    const pinned: number[] = [];
    // An earlier run knew some more.
    const onceRead = td.reads.all.filter(({ chatId }) => chatId === chat_id);
    const known = new Set([...this.told.keys(), ...onceRead.flatMap(({ topicId }) => topicId || [])]);
    let next = { offset_date: 0, offset_message_id: 0, offset_forum_topic_id: 0 };
    for (;;) {
      const request = { "@type": "getForumTopics", chat_id, query: "", ...next, limit: pageLimit } as const;
      const [page, news] = await this.news.during(td.query(request));
      const added = page.topics.filter(({ info }) => !found.has(info.forum_topic_id));
      this.take(added, news);
      for (const { info, is_pinned } of added) {
        found.add(info.forum_topic_id);
        if (is_pinned) pinned.push(info.forum_topic_id);
      }
      this.sortPinned(pinned, found);
      this.stopWaiting();
      next = {
        offset_date: page.next_offset_date,
        offset_message_id: page.next_offset_message_id,
        offset_forum_topic_id: page.next_offset_forum_topic_id,
      };
      if (added.length === 0 || !Object.values(next).some(Boolean)) break;
    }
    this.isComplete = true;
    this.goOn();
    // The others were deleted, or somebody wrote there meanwhile and they stand on an earlier page now.
    for (const id of known) if (!found.has(id)) void this.request(id);
  }

  /** Topics as Telegram answers them, and what came since they were asked for. */
  private take(topics: readonly td.forumTopic[], news: readonly td.message[]): void {
    const ids = topics.map(({ info }) => info.forum_topic_id);
    // TDLib tells what another device read of a topic only if it has the first message, whose id is the topic's.
    const message_ids = ids.filter((id) => !this.isKnown(id)).map((id) => id * messageIdStep);
    const request = { "@type": "getMessages", chat_id: this.chatId, message_ids } as const;
    if (message_ids.length > 0) void this.account.td.ask(request);
    for (const topic of topics) {
      this.news.take(topic, news);
      const { info, last_read_inbox_message_id: readTo } = topic;
      this.answered.add(info.forum_topic_id);
      // The user has read on since it was answered.
      const read = this.account.td.reads.find(this.chatId, info.forum_topic_id);
      if (read && read.to > readTo) this.refresh(info.forum_topic_id);
    }
  }
}
