import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import type { BuildSettings, HttpService } from "../platform/Platform.ts";
import type { Preferences, PreferenceValue } from "../platform/Preferences.ts";
import { remember } from "../platform/remember.ts";
import { SummaryCache } from "./SummaryCache.ts";
import type { SummaryResult } from "./SummaryResult.ts";
import type { SummaryTimeRange } from "./SummaryTimeRange.ts";

const defaultModel = "gemma4";

interface SummaryServices {
  readonly preferences: Preferences;
  readonly settings: Pick<BuildSettings, "summaryUrl">;
  readonly http: Pick<HttpService, "hasBearer">;
}

/** What a request to the summary service proves its right with: the build's key never leaves the host. */
type SummaryAuthorization = { readonly apiKey: string } | { readonly bearer: "summary" };

/** The settings of the summary feature, and its latest summaries. */
export class SummaryController extends ChangeNotifier {
  private readonly preferences: Preferences;
  private readonly defaultBaseUrl: string;
  private readonly hasBuiltinKey: boolean;
  private readonly cache: SummaryCache;
  private isEnabled: boolean;
  private url: string;
  private key: string | null;
  private modelName: string;

  constructor({ preferences, settings, http }: SummaryServices) {
    super();
    this.preferences = preferences;
    this.defaultBaseUrl = withoutEndingSlashes(settings.summaryUrl);
    this.hasBuiltinKey = http.hasBearer("summary");
    this.cache = new SummaryCache(preferences);
    this.isEnabled = preferences.getBool("summary.enabled") ?? true;
    this.url = preferences.getString("summary.baseUrl") ?? this.defaultBaseUrl;
    this.key = preferences.getString("summary.apiKey")?.trim() || null;
    this.modelName = preferences.getString("summary.model") ?? defaultModel;
  }

  get enabled(): boolean {
    return this.isEnabled;
  }

  set enabled(value: boolean) {
    if (value === this.isEnabled) return;
    this.isEnabled = value;
    this.save({ "summary.enabled": value });
  }

  get baseUrl(): string {
    return this.url;
  }

  set baseUrl(text: string) {
    const url = withoutEndingSlashes(text.trim());
    if (url === this.url) return;
    this.url = url || this.defaultBaseUrl;
    this.save({ "summary.baseUrl": this.url });
  }

  /** The user's own; null while the build's is used. */
  get apiKey(): string | null {
    return this.key;
  }

  set apiKey(text: string) {
    const key = text.trim() || null;
    if (key === this.key) return;
    this.key = key;
    // Whoever types a key wants to use it.
    if (key !== null) this.isEnabled = true;
    this.save({ "summary.apiKey": key ?? undefined, "summary.enabled": this.isEnabled });
  }

  get model(): string {
    return this.modelName;
  }

  set model(text: string) {
    const model = text.trim();
    if (model === this.modelName) return;
    this.modelName = model || defaultModel;
    this.save({ "summary.model": this.modelName });
  }

  restoreDefaults(): void {
    this.isEnabled = true;
    this.url = this.defaultBaseUrl;
    this.key = null;
    this.modelName = defaultModel;
    this.save({
      "summary.enabled": true,
      "summary.baseUrl": this.url,
      "summary.model": this.modelName,
      "summary.apiKey": undefined,
    });
  }

  get isUsingBuiltinApiKey(): boolean {
    return this.key === null;
  }

  /** Null without a key that fits: the build's own is only for the build's own service. */
  get authorization(): SummaryAuthorization | null {
    if (this.key !== null) return { apiKey: this.key };
    return this.hasBuiltinKey && this.url === this.defaultBaseUrl ? { bearer: "summary" } : null;
  }

  /** Whether chats may and can be summarised. */
  get isConfigured(): boolean {
    return this.isEnabled && this.url.trim() !== "" && this.authorization !== null;
  }

  /** The anchor is the message that the summary begins with. */
  cachedSummary(chatId: number, anchorMessageId: number, range: SummaryTimeRange): SummaryResult | null {
    return this.cache.get(cacheKey(chatId, anchorMessageId, range));
  }

  putCache(chatId: number, anchorMessageId: number, range: SummaryTimeRange, result: SummaryResult): void {
    this.cache.put(cacheKey(chatId, anchorMessageId, range), result);
  }

  /** Undefined removes. */
  private save(changes: Readonly<Record<string, PreferenceValue | undefined>>): void {
    for (const [key, value] of Object.entries(changes)) remember(this.preferences, key, value);
    this.notifyListeners();
  }
}

function cacheKey(chatId: number, anchorMessageId: number, range: SummaryTimeRange): string {
  return `${chatId}:${anchorMessageId}:${range}`;
}

function withoutEndingSlashes(text: string): string {
  return text.replace(/\/+$/, "");
}
