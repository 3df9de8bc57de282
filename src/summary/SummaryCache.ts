import { presentTime } from "../base/presentTime.ts";
import { Reader } from "../base/Reader.ts";
import { reportError } from "../base/reportError.ts";
import type { Preferences } from "../platform/Preferences.ts";
import { StoredValue } from "../platform/StoredValue.ts";
import { perAccount } from "../tdlib/perAccount.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";
import { SummaryResult } from "./SummaryResult.ts";
import type { SummaryTimeRange } from "./SummaryTimeRange.ts";

const maxAgeMs = 6 * 60 * 60 * 1000;
/** Each is a few hundred letters long, and all are written with every other preference. */
const maxEntries = 40;

/** What was summarised. */
interface SummarySource {
  readonly chatId: number;
  /** The newest message that there was. */
  readonly anchorMessageId: number;
  /** What it and the others said, by a name for it. */
  readonly words?: string;
  readonly range: SummaryTimeRange;
}

interface CachedSummary extends SummarySource {
  /** As the service wrote it. */
  readonly raw: string;
  readonly at: number;
}

const readSummaries = Reader.list(
  Reader.fields<CachedSummary>({
    chatId: Reader.number,
    anchorMessageId: Reader.number,
    words: Reader.optional(Reader.text),
    range: Reader.oneOf("hours24", "days7", "recent80"),
    raw: Reader.text,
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

  get({ chatId, anchorMessageId, words, range }: SummarySource): SummaryResult | undefined {
    const known = this.fresh.find((entry) => entry.chatId === chatId && entry.range === range);
    const isSame = known?.anchorMessageId === anchorMessageId && known.words === words;
    return isSame ? SummaryResult.parse(known.raw) : undefined;
  }

  put({ chatId, anchorMessageId, words, range }: SummarySource, { raw }: SummaryResult): void {
    const others = this.fresh.filter((entry) => entry.chatId !== chatId || entry.range !== range);
    const latest = { chatId, anchorMessageId, words, range, raw, at: presentTime() };
    this.stored.set([latest, ...others].slice(0, maxEntries)).catch(reportError);
  }

  private get fresh(): readonly CachedSummary[] {
    return this.stored.value.filter(({ at }) => presentTime() - at <= maxAgeMs);
  }
}
