import type * as td from "../../protocol/generated/td.ts";
import type { Listenable } from "../base/ChangeNotifier.ts";
import { type Disposable, DisposableStore } from "../base/Disposable.ts";
import { debugLog } from "../base/debugLog.ts";
import { presentTime } from "../base/presentTime.ts";
import { reportError } from "../base/reportError.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import { formatSpan } from "../l10n/formats.ts";
import { isLackOfRights, refusalText } from "../l10n/refusalText.ts";
import type { Account } from "../models/Account.ts";
import { isAdministrator } from "../people/Group.ts";
import { writingRights } from "../people/writingRights.ts";
import { deleteTemporary } from "../platform/deleteTemporary.ts";
import type { Platform } from "../platform/Platform.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import type { SummaryPicture } from "./card/buildSummarySharePng.ts";
import type { SummaryCardContent } from "./card/SummaryCardContent.ts";
import { summaryCardContent } from "./card/SummaryCardContent.ts";
import { DailyPost, type PostOutbox, PostRefused } from "./DailyPost.ts";
import { DailySummaryStore } from "./DailySummaryStore.ts";
import { dailyCaption } from "./dailyCaption.ts";
import { fetchKnownHistory } from "./fetchSummaryHistory.ts";
import { isSummary } from "./isSummary.ts";
import { summarize } from "./SummaryApi.ts";
import { SummaryApiException, summaryFailureText } from "./SummaryApiException.ts";
import { SummaryCache } from "./SummaryCache.ts";
import type { SummaryController } from "./SummaryController.ts";
import { SummaryResult } from "./SummaryResult.ts";
import { writeSummaryPngTemp } from "./writeSummaryPngTemp.ts";

const tickMs = 60_000;

export interface DailySummaryFailure {
  readonly owner: TdAccount;
  readonly chatTitle: string;
  readonly reason: string;
  /** Telegram has nothing to do with it. */
  readonly isOfService: boolean;
}

/** The account that posts. */
type Poster = Pick<Account, "people" | "prepareLocalMedia" | "td" | "unwanted">;

interface SchedulerServices {
  readonly client: Pick<TdClient, "connectionState">;
  /** Tells when the active account is another one, or can be asked again. */
  readonly connection: Listenable;
  readonly account: () => Poster;
  readonly outbox: (account: Poster, chatId: number) => PostOutbox;
  readonly platform: Pick<Platform, "files" | "http">;
  readonly summaries: SummaryController;
  readonly draw: (content: SummaryCardContent) => Promise<SummaryPicture>;
  /** Hears when the program's window is looked at again, as after the machine slept. */
  readonly listenToLifecycle: (listener: () => void) => Disposable;
  /** Tells the user that a chat gets no summary, and why: once, until one is posted again. */
  readonly tellFailure: (failure: DailySummaryFailure) => void;
}

interface DueSummary {
  readonly chatId: number;
  readonly account: Poster;
  /** When it was due: the work may last beyond midnight, and still is that day's. */
  readonly at: Date;
}

/** Posts the daily summaries of the active account's chats when they are due, one after the other. */
export class DailySummaryScheduler {
  private running: DisposableStore | null = null;
  /** The first one is being worked on. */
  private readonly queue: DueSummary[] = [];
  /** The active account's, as of the latest tick. */
  private store: DailySummaryStore | null = null;
  private storeListening: Disposable | null = null;

  constructor(private readonly services: SchedulerServices) {}

  start(): void {
    if (this.running) return;
    this.running = new DisposableStore();
    this.running.add(this.services.listenToLifecycle(this.check));
    this.running.add(this.services.connection.addListener(this.check));
    const timer = setInterval(this.check, tickMs);
    this.running.addCallback(() => clearInterval(timer));
    // The first picture comes first.
    setTimeout(this.check);
  }

  stop(): void {
    this.running?.dispose();
    this.running = null;
    this.follow(null);
  }

  private readonly check = () => void this.tick().catch(reportError);

  /** What the user changes there may make a chat due at once. */
  private follow(store: DailySummaryStore | null): void {
    if (store === this.store) return;
    this.storeListening?.dispose();
    this.store = store;
    this.storeListening = store?.addListener(this.check) ?? null;
  }

  private async tick(): Promise<void> {
    if (!this.running) return;
    const { client, summaries } = this.services;
    const account = this.services.account();
    const store = DailySummaryStore.of(account.td);
    this.follow(store);
    const isReady = account.people.myId !== 0 && client.connectionState() === "connectionStateReady";
    if (!isReady || !summaries.isConfigured) return;
    store.heedSettings(summaries.changedAt);
    for (const id of store.enabledChatIds) {
      const presentId = account.people.presentChat(id);
      if (presentId !== id) await store.move(id, presentId);
    }
    if (!store.enabledChatIds.some((id) => store.shouldSendNow(id))) return;
    // As the machine wakes up, the connection seems to be there, and nothing that was written meanwhile is.
    await account.td.whenUpToDate();
    if (!this.running || store !== this.store) return;
    const at = new Date(presentTime());
    const isQueued = (id: number) =>
      this.queue.some(({ chatId, account: { td } }) => chatId === id && td === account.td);
    const due = store.enabledChatIds.filter((id) => !isQueued(id) && store.shouldSendNow(id, at));
    const isBusy = this.queue.length > 0;
    this.queue.push(...due.map((chatId) => ({ chatId, account, at })));
    if (isBusy) return;
    for (; this.queue.length > 0; this.queue.shift()) await this.attempt(this.queue[0]!).catch(reportError);
  }

  private async attempt(due: DueSummary): Promise<void> {
    const { chatId, account } = due;
    const store = DailySummaryStore.of(account.td);
    // Asking for the chat has TDLib tell who the user is there.
    const chat = await account.td.query({ "@type": "getChat", chat_id: chatId }).catch(() => null);
    if (!chat) return store.markAttempt(chatId);
    const group = account.people.group(chatId);
    // It became a large one, of which TDLib is about to tell.
    if (group?.["@type"] === "basicGroup" && group.upgraded_to_supergroup_id) return;
    const { changedAt } = this.services.summaries;
    try {
      await this.process(chat, due);
    } catch (error) {
      debugLog(`DailySummaryScheduler chat ${chatId} failed: ${error}`);
      // With other settings it is tried anew.
      if (changedAt === this.services.summaries.changedAt) await this.noteFailure(error, chat.title, due);
    }
  }

  /**
   * Whoever switched it on hears of it at once when waiting is no use, otherwise when it failed again; and then no more,
   * until a summary was posted or the service got other settings.
   */
  private async noteFailure(
    error: unknown,
    chatTitle: string,
    { chatId, account }: DueSummary,
  ): Promise<void> {
    const store = DailySummaryStore.of(account.td);
    const ofService = error instanceof SummaryApiException ? error : undefined;
    const { failure: earlier, isTold } = store.configFor(chatId);
    const reason = ofService ? summaryFailureText(error) : refusalText(error);
    const isLasting = ofService?.isLasting ?? false;
    await store.markFailure(chatId, {
      reason,
      isLasting,
      needsSettings: ofService?.needsSettings ?? false,
    });
    if (isTold || !(isLasting || error instanceof PostRefused || earlier)) return;
    await store.markTold(chatId);
    this.services.tellFailure({ owner: account.td, chatTitle, reason, isOfService: Boolean(ofService) });
  }

  /** The user may choose another account meanwhile: everything here belongs to the one that it began with. */
  private async process({ id: chatId, title }: td.chat, { account, at }: DueSummary): Promise<void> {
    const { platform } = this.services;
    const store = DailySummaryStore.of(account.td);
    const day = store.dueDay(chatId, at);
    // The user changed their mind while it waited for its turn.
    if (!day || !this.services.summaries.isConfigured) return;
    const { posting: noted, formerId, lastAttempt } = store.configFor(chatId);
    if (!mayPost(account, chatId)) {
      // TDLib may only know who the user was there long ago. By the next attempt it knows better.
      const isOutdated = lastAttempt === undefined && (await mayPostByNow(account, chatId));
      if (isOutdated) return store.markAttempt(chatId);
      // Who gets that right back, maybe after months, wouldn't expect it to go on.
      await store.setEnabled(chatId, false);
      const reason = AppStrings.t("dailySummaryEnded");
      return this.services.tellFailure({ owner: account.td, chatTitle: title, reason, isOfService: false });
    }
    const since = store.missedSince(chatId, at);
    const outbox = this.services.outbox(account, chatId);
    const post = new DailyPost(account.td, outbox, chatId, formerId);
    // What was restored from a backup knows of no post, nor does another machine of the user's.
    const earlier =
      noted?.day === day ? noted : { day, since: store.earliestPost(chatId, day), caption: dailyCaption() };
    const state = await post.find(earlier);
    if (state === "pending") return store.markAttempt(chatId);
    if (state === "sent") return store.markSent(chatId, day);
    const content = await this.contentFor(chatId, title, account, day, since);
    if (!content) return store.markSent(chatId, day);
    // The service took its time: another machine may have been quicker.
    if ((await post.find(earlier)) !== "absent") return;

    const { bytes, width, height } = await this.services.draw(content);
    const path = await writeSummaryPngTemp(bytes, `daily-${chatId}-${Date.now()}`, platform.files);
    // All this took its time: the user may have changed their mind.
    if (store.dueDay(chatId, at) !== day || !this.running || !this.services.summaries.isConfigured)
      return deleteTemporary(path, platform.files);
    const caption = dailyCaption(since === undefined ? undefined : spanUntilNow(since));
    const posting = { day, since: account.td.clock.now - 60, caption };
    await store.markPosting(chatId, posting);
    try {
      const photo = { "@type": "inputFileLocal", path } as const;
      await post.send({ "@type": "inputPhoto", photo, width, height }, caption);
    } catch (error) {
      if (!(error instanceof PostRefused)) return store.markAttempt(chatId);
      await store.markPosting(chatId, undefined);
      await deleteTemporary(path, platform.files);
      throw error;
    }
    await store.markSent(chatId, day);
  }

  /** What was written in a day, or since the given time. Null when nobody wrote anything. */
  private async contentFor(
    chatId: number,
    chatTitle: string,
    account: Pick<Account, "td" | "people" | "unwanted">,
    day: string,
    since: number | undefined,
  ): Promise<SummaryCardContent | null> {
    const { summaries, platform } = this.services;
    const store = DailySummaryStore.of(account.td);
    const cache = SummaryCache.of(account.td);
    const subject = { chatId, range: "hours24" } as const;
    const { summary, lastAttempt = 0 } = store.configFor(chatId);
    // What was paid for already, or asked by a page that is gone. News since then can wait for the next day.
    const asked = summary?.day === day ? { ...summary, newest: summary.anchorMessageId } : undefined;
    const known = asked ?? (since ? undefined : cache.latest(subject));
    const request = { ...subject, earliest: since && since / 1000 };
    const { lines, source } = await fetchKnownHistory(account, request, known);
    if (lines.length === 0) return null;
    const isUnchanged = asked?.words === source.words;
    const paid = isUnchanged ? asked.raw : since ? undefined : cache.get({ ...subject, ...source })?.raw;
    await store.markTry(chatId, { day, ...source, raw: paid });
    const rangeLabel = since ? spanUntilNow(since) : AppStrings.t("summaryRange24h");
    const name = [account.people.myId, chatId, day, source.words, lastAttempt].join(" ");
    const question = { chatTitle, rangeLabel, lines, name };
    const result = paid ? SummaryResult.parse(paid) : await summarize(question, summaries, platform.http);
    // Nobody looks at it before it is posted.
    if (!isSummary(result, [chatTitle, ...lines])) throw SummaryApiException.ofOtherAnswer(result.raw);
    const { raw } = result;
    await store.markPaid(chatId, { day, ...source, raw });
    if (!since) cache.put({ ...subject, ...source }, result);
    return summaryCardContent(result, chatTitle, rangeLabel);
  }
}

function mayPost({ people }: Poster, chatId: number, status = people.group(chatId)?.status): boolean {
  return isAdministrator(status) && !writingRights(people, chatId, {}, status).hurdle;
}

/** Asks Telegram. */
async function mayPostByNow(account: Poster, chat_id: number): Promise<boolean> {
  const { td, people } = account;
  const member_id = { "@type": "messageSenderUser", user_id: people.myId } as const;
  try {
    const { status } = await td.query({ "@type": "getChatMember", chat_id, member_id });
    // With these TDLib learns it, too.
    void people.loadGroupInfo(chat_id);
    return mayPost(account, chat_id, status);
  } catch (error) {
    if (isLackOfRights(error)) return false;
    throw error;
  }
}

const spanUntilNow = (since: number) => formatSpan(since, presentTime(), { day: "numeric", month: "short" });
