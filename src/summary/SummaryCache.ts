import { debugLog } from "../base/debugLog.ts";
import type { Preferences } from "../platform/Preferences.ts";
import { remember } from "../platform/remember.ts";
import { SummaryResult } from "./SummaryResult.ts";

const storageKey = "summary.cache.v2";
const olderStorageKey = "summary.cache";
const maxAgeMs = 6 * 60 * 60 * 1000;
const maxEntries = 40;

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

  get(key: string): SummaryResult | null {
    const entry = this.entries.get(key);
    if (!entry) return null;
    if (Date.now() - entry.at <= maxAgeMs) return entry.result;
    this.entries.delete(key);
    this.save();
    return null;
  }

  put(key: string, result: SummaryResult): void {
    this.entries.set(key, { result, at: Date.now() });
    const byAge = [...this.entries].sort(([, a], [, b]) => a.at - b.at);
    for (const [oldKey] of byAge.slice(0, Math.max(0, byAge.length - maxEntries)))
      this.entries.delete(oldKey);
    this.save();
  }

  private save(): void {
    const json = [...this.entries].map(([key, { result, at }]) => [key, { result: result.toJson(), at }]);
    remember(this.preferences, storageKey, JSON.stringify(Object.fromEntries(json)));
  }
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
      if (result) entries.set(key, { result, at: Math.trunc(entry.at) });
    }
  } catch (error) {
    debugLog(`Summary cache load failed: ${error}`);
  }
  return entries;
}
