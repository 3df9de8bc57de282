import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import type { TextKey } from "../l10n/texts/defineTexts.ts";
import type { Account } from "../models/Account.ts";
import type { WebServices } from "../platform/WebServices.ts";
import { fetchKnownHistory } from "./fetchSummaryHistory.ts";
import { isOtherAnswer } from "./isOtherAnswer.ts";
import { isSummary } from "./isSummary.ts";
import { summarize } from "./SummaryApi.ts";
import { SummaryApiException } from "./SummaryApiException.ts";
import { SummaryCache } from "./SummaryCache.ts";
import type { SummaryController } from "./SummaryController.ts";
import type { SummaryResult } from "./SummaryResult.ts";
import type { SummaryTimeRange } from "./SummaryTimeRange.ts";

export const rangeLabels: Readonly<Record<SummaryTimeRange, TextKey>> = {
  hours24: "summaryRange24h",
  days7: "summaryRange7d",
  recent80: "summaryRangeRecent",
};

interface SummarySessionOptions {
  readonly chat: { readonly chatId: number; readonly title: string };
  readonly account: Pick<Account, "td" | "people" | "unwanted">;
  readonly summaries: SummaryController;
  readonly http: WebServices;
}

/** An answer that was no use isn't asked for again. */
let failures = 0;

/** The summary of one chat while somebody looks at it. Only the latest attempt counts. */
export class SummarySession extends ChangeNotifier {
  range: SummaryTimeRange = "hours24";
  result: SummaryResult | null = null;
  isSparse = false;
  error: unknown = null;
  /** Counts the changes, for views that show all of it. */
  revision = 0;
  private running: AbortController | null = null;

  constructor(private readonly options: SummarySessionOptions) {
    super();
  }

  get isLoading(): boolean {
    return this.running !== null;
  }

  get isUnconfigured(): boolean {
    return this.error instanceof SummaryApiException && this.error.code === "not_configured";
  }

  choose(range: SummaryTimeRange): void {
    if (range === this.range || this.isLoading) return;
    this.range = range;
    this.result = null;
    void this.run(true);
  }

  /** Asks the service when there is no summary yet, or always with `isForced`. */
  async run(isForced = false): Promise<void> {
    this.running?.abort();
    const running = new AbortController();
    this.running = running;
    this.error = null;
    this.notifyListeners();
    try {
      const { result, isSparse } = await this.summary(isForced, running.signal);
      if (this.running === running) Object.assign(this, { result, isSparse });
    } catch (error) {
      if (this.running === running) {
        this.error = error;
        failures += 1;
      }
    }
    if (this.running === running) this.stop();
  }

  /** What was there before is shown again. */
  stop(): void {
    this.running?.abort();
    this.running = null;
    this.notifyListeners();
  }

  override notifyListeners(): void {
    this.revision += 1;
    super.notifyListeners();
  }

  private async summary(isForced: boolean, signal: AbortSignal) {
    const { chat, account, summaries, http } = this.options;
    const { chatId, title: chatTitle } = chat;
    const { range } = this;
    if (!summaries.isConfigured) throw new SummaryApiException("not_configured");
    const cache = SummaryCache.of(account.td);
    const known = isForced ? undefined : cache.latest({ chatId, range });
    const history = await fetchKnownHistory(account, { chatId, range }, known);
    const { lines, isSparse } = history;
    signal.throwIfAborted();
    if (lines.length === 0) throw new SummaryApiException("empty");
    const source = { chatId, range, ...history.source };
    const paid = isForced ? undefined : cache.get(source);
    if (paid) return { result: paid, isSparse };
    const rangeLabel = AppStrings.t(rangeLabels[range]);
    // Whoever wants another one gets it; who only comes back to the sheet doesn't pay twice.
    const { anchorMessageId, words } = source;
    const name = isForced
      ? undefined
      : [account.people.myId, chatId, anchorMessageId, words, range, failures].join(" ");
    if (!isForced) cache.put(source);
    const result = await summarize({ chatTitle, rangeLabel, lines, name }, summaries, http, signal);
    const told = [chatTitle, ...lines];
    if (isOtherAnswer(result, told)) throw SummaryApiException.ofOtherAnswer(result.raw);
    if (isSummary(result, told)) cache.put(source, result);
    return { result, isSparse };
  }
}
