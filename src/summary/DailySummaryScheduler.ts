import { type Disposable, DisposableStore } from "../base/Disposable.ts";
import { debugLog } from "../base/debugLog.ts";
import { reportError } from "../base/reportError.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import type { Account } from "../models/Account.ts";
import { isAdministrator } from "../people/Group.ts";
import { deleteTemporary } from "../platform/deleteTemporary.ts";
import type { Platform } from "../platform/Platform.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import { telegramTime } from "../tdlib/telegramTime.ts";
import type { SummaryPicture } from "./card/drawSummaryCard.ts";
import type { SummaryCardContent } from "./card/SummaryCardContent.ts";
import { summaryCardContent } from "./card/SummaryCardContent.ts";
import { collectHistory } from "./collectHistory.ts";
import { DailyPost, PostRefused } from "./DailyPost.ts";
import { DailySummaryStore } from "./DailySummaryStore.ts";
import { summarize } from "./SummaryApi.ts";
import type { SummaryController } from "./SummaryController.ts";
import { writeSummaryPicture } from "./writeSummaryPicture.ts";

const tickMs = 60_000;

interface SchedulerServices {
  readonly client: Pick<TdClient, "connectionState">;
  readonly account: () => Pick<Account, "td" | "people">;
  readonly platform: Pick<Platform, "files" | "http">;
  readonly store: DailySummaryStore;
  readonly summaries: SummaryController;
  readonly draw: (content: SummaryCardContent) => Promise<SummaryPicture>;
  /** Hears when the program's window is looked at again, as after the machine slept. */
  readonly listenToLifecycle: (listener: () => void) => Disposable;
}

/** Posts the daily summaries of the active account's chats when they are due, one after the other. */
export class DailySummaryScheduler {
  private running: DisposableStore | null = null;
  private isBusy = false;
  private isAskedAgain = false;

  constructor(private readonly services: SchedulerServices) {}

  start(): void {
    if (this.running) return;
    const tick = () => void this.tick().catch(reportError);
    this.running = new DisposableStore();
    this.running.add(this.services.store.addListener(tick));
    this.running.add(this.services.listenToLifecycle(tick));
    const timer = setInterval(tick, tickMs);
    this.running.addCallback(() => clearInterval(timer));
    // The first picture comes first.
    setTimeout(tick);
  }

  stop(): void {
    this.running?.dispose();
    this.running = null;
  }

  private async tick(): Promise<void> {
    if (this.isBusy) {
      this.isAskedAgain = true;
      return;
    }
    const { store, client } = this.services;
    const account = this.services.account();
    const isReady = account.people.myId !== 0 && client.connectionState() === "connectionStateReady";
    if (!this.running || !isReady || !this.services.summaries.isConfigured) return;
    const due = store.enabledChatIds.filter((chatId) => store.shouldSendNow(chatId));
    if (due.length === 0) return;
    this.isBusy = true;
    try {
      for (const chatId of due) await this.attempt(chatId, account);
    } finally {
      this.isBusy = false;
    }
    if (!this.isAskedAgain) return;
    this.isAskedAgain = false;
    await this.tick();
  }

  private async attempt(chatId: number, account: Pick<Account, "td" | "people">): Promise<void> {
    try {
      await this.process(chatId, account);
    } catch (error) {
      debugLog(`DailySummaryScheduler chat ${chatId} failed: ${error}`);
      await this.services.store.markAttempt(chatId, account.td.slot);
    }
  }

  /** The user may choose another account meanwhile: everything here belongs to the one that it began with. */
  private async process(chatId: number, account: Pick<Account, "td" | "people">): Promise<void> {
    const { store, platform } = this.services;
    const { slot } = account.td;
    const day = DailySummaryStore.dayKey();
    // Asking for the chat has TDLib tell who the user is there.
    const { title } = await account.td.query({ "@type": "getChat", chat_id: chatId });
    const earlier = store.configFor(chatId, slot).posting;
    if (earlier?.day === day) {
      const state = await new DailyPost(account.td, chatId, earlier).find();
      if (state === "pending") throw new Error("The post is still on its way");
      if (state === "sent") return store.markSent(chatId, day, slot);
    }
    if (!isAdministrator(account.people.group(chatId)?.status))
      throw new Error("Only administrators post summaries");
    const content = await this.contentFor(chatId, title, account);
    if (!content) return store.markSent(chatId, day, slot);

    const { bytes, width, height } = await this.services.draw(content);
    const path = await writeSummaryPicture(bytes, `daily-${chatId}-${Date.now()}`, platform.files);
    // All this took its time: the machine may have slept, or the user have changed their mind.
    const isStillDue = DailySummaryStore.dayKey() === day && store.shouldSendNow(chatId, slot);
    if (!isStillDue || !this.running || !this.services.summaries.isConfigured)
      return deleteTemporary(path, platform.files);
    const caption = AppStrings.t("dailySummaryPhotoCaption");
    const posting = { day, since: (await telegramTime(account.td)) - 60, caption };
    await store.markPosting(chatId, posting, slot);
    try {
      const photo = { "@type": "inputFileLocal", path } as const;
      await new DailyPost(account.td, chatId, posting).send({ "@type": "inputPhoto", photo, width, height });
    } catch (error) {
      if (error instanceof PostRefused) {
        await store.markPosting(chatId, undefined, slot);
        await deleteTemporary(path, platform.files);
      }
      throw error;
    }
    await store.markSent(chatId, day, slot);
  }

  /** Null when nobody wrote anything. */
  private async contentFor(
    chatId: number,
    chatTitle: string,
    account: Pick<Account, "td" | "people">,
  ): Promise<SummaryCardContent | null> {
    const { summaries, platform } = this.services;
    const range = "hours24";
    const { lines, anchorMessageId } = await collectHistory(account, chatId, range);
    if (lines.length === 0) return null;
    const rangeLabel = AppStrings.t("summaryRange24h");
    const source = { slot: account.td.slot, chatId, anchorMessageId, range } as const;
    const result =
      summaries.cachedSummary(source) ??
      (await summarize({ chatTitle, rangeLabel, lines }, summaries, platform.http));
    summaries.putCache(source, result);
    return summaryCardContent(result, chatTitle, rangeLabel);
  }
}
