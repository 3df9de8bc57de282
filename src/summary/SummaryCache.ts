import { presentTime } from "../base/presentTime.ts";
import { Reader } from "../base/Reader.ts";
import { reportError } from "../base/reportError.ts";
import type { Preferences } from "../platform/Preferences.ts";
import { StoredValue } from "../platform/StoredValue.ts";
import { perAccount } from "../tdlib/perAccount.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";
import type { SummarySource } from "./fetchSummaryHistory.ts";
import { SummaryResult } from "./SummaryResult.ts";
import type { SummaryTimeRange } from "./SummaryTimeRange.ts";

const maxAgeMs = 6 * 60 * 60 * 1000;
/** Each is a few hundred letters long, and all are written with every other preference. */
const maxEntries = 40;

interface SummarySubject {
  readonly chatId: number;
  readonly range: SummaryTimeRange;
}

type SummarisedHistory = SummarySubject & Partial<SummarySource>;

interface CachedSummary extends SummarisedHistory {
  /** As the service wrote it; undefined until it has answered. */
  readonly raw?: string;
  readonly at: number;
}

const readSummaries = Reader.list(
  Reader.fields<CachedSummary>({
    chatId: Reader.number,
    range: Reader.oneOf("hours24", "days7", "recent80"),
    earliest: Reader.optional(Reader.number),
    anchorMessageId: Reader.optional(Reader.number),
    words: Reader.optional(Reader.text),
    raw: Reader.optional(Reader.text),
    at: Reader.number,
  }),
);

/** The latest summaries of an account's chats: each is good for some hours, or until the next one. */
export class SummaryCache {
  static readonly of = perAccount((td: TdAccount) => new SummaryCache(td.preferences));

  private readonly stored: StoredValue<readonly CachedSummary[]>;

  constructor(preferences: Preferences) {
    this.stored = new StoredValue(preferences, "summaries", (stored = []) => readSummaries(stored));
  }

  /** Also while its service is still asked. */
  latest({ chatId, range }: SummarySubject): CachedSummary | undefined {
    return this.fresh.find((entry) => entry.chatId === chatId && entry.range === range);
  }

  get(source: SummarisedHistory): SummaryResult | undefined {
    const known = this.latest(source);
    const isSame = known?.anchorMessageId === source.anchorMessageId && known?.words === source.words;
    return isSame && known?.raw !== undefined ? SummaryResult.parse(known.raw) : undefined;
  }

  /** Without a result, the service is about to be asked for it. */
  put({ chatId, range, earliest, anchorMessageId, words }: SummarisedHistory, result?: SummaryResult): void {
    const others = this.fresh.filter((entry) => entry.chatId !== chatId || entry.range !== range);
    const latest = { chatId, range, earliest, anchorMessageId, words, raw: result?.raw, at: presentTime() };
    this.stored.set([latest, ...others].slice(0, maxEntries)).catch(reportError);
  }

  private get fresh(): readonly CachedSummary[] {
    return this.stored.value.filter(({ at }) => presentTime() - at <= maxAgeMs);
  }
}
