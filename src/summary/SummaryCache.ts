import { debugLog } from "../base/debugLog.ts";
import type { Preferences } from "../platform/Preferences.ts";
import { remember } from "../platform/remember.ts";
import { SummaryResult } from "./SummaryResult.ts";
import type { SummaryTimeRange } from "./SummaryTimeRange.ts";

const storageKey = "summary.cache.v2";
const olderStorageKey = "summary.cache";
const maxAgeMs = 6 * 60 * 60 * 1000;
const maxEntries = 40;

/** What was summarised. */
export interface SummarySource {
  /** Of the account. */
  readonly slot: number;
  readonly chatId: number;
  /** The newest message that there was. */
  readonly anchorMessageId: number;
  readonly range: SummaryTimeRange;
}

interface CachedSummary {
  readonly result: SummaryResult;
  readonly at: number;
}

/** The latest summaries: each is good for some hours. */
export class SummaryCache {
  private entries: Map<string, CachedSummary>;

  constructor(private readonly preferences: Preferences) {
    this.entries = load(preferences.getString(storageKey) ?? preferences.getString(olderStorageKey));
  }

  get(source: SummarySource): SummaryResult | null {
    const key = keyOf(source);
    const entry = this.entries.get(key);
    if (!entry) return null;
    if (Date.now() - entry.at <= maxAgeMs) return entry.result;
    this.entries.delete(key);
    this.save();
    return null;
  }

  put(source: SummarySource, result: SummaryResult): void {
    this.entries.set(keyOf(source), { result, at: Date.now() });
    const byAge = [...this.entries].sort(([, a], [, b]) => a.at - b.at);
    for (const [oldKey] of byAge.slice(0, Math.max(0, byAge.length - maxEntries)))
      this.entries.delete(oldKey);
    this.save();
  }

  forgetAccount(slot: number): void {
    for (const key of this.entries.keys()) if (key.startsWith(`${slot}:`)) this.entries.delete(key);
    this.save();
  }

  private save(): void {
    const json = [...this.entries].map(([key, { result, at }]) => [key, { result: result.toJson(), at }]);
    remember(this.preferences, storageKey, JSON.stringify(Object.fromEntries(json)));
    if (this.preferences.containsKey(olderStorageKey)) remember(this.preferences, olderStorageKey, undefined);
  }
}

function keyOf({ slot, chatId, anchorMessageId, range }: SummarySource): string {
  return `${slot}:${chatId}:${anchorMessageId}:${range}`;
}

/** Older versions didn't tell accounts apart: what they kept counts as the first one's. */
function keyWithAccount(key: string): string {
  return key.split(":").length === 3 ? `0:${key}` : key;
}

function load(stored: string | undefined): Map<string, CachedSummary> {
  const entries = new Map<string, CachedSummary>();
  if (!stored) return entries;
  try {
    const json: Record<string, { at?: unknown; result?: unknown; text?: unknown } | null> =
      JSON.parse(stored);
    for (const [key, entry] of Object.entries(json ?? {})) {
      if (typeof entry?.at !== "number") continue;
      const result = SummaryResult.fromCachePayload("result" in entry ? entry.result : entry.text);
      if (result) entries.set(keyWithAccount(key), { result, at: Math.trunc(entry.at) });
    }
  } catch (error) {
    debugLog(`Summary cache load failed: ${error}`);
  }
  return entries;
}
