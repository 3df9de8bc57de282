import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { presentTime } from "../base/presentTime.ts";
import type { BuildSettings } from "../platform/Platform.ts";
import type { Preferences, PreferenceValue } from "../platform/Preferences.ts";
import { remember } from "../platform/remember.ts";
import type { WebServices } from "../platform/WebServices.ts";

const defaultModel = "gemma4";

interface SummaryServices {
  readonly preferences: Preferences;
  readonly settings: Pick<BuildSettings, "summaryUrl">;
  readonly http: Pick<WebServices, "hasBearer">;
}

/** What a request to the summary service proves its right with: the build's key never leaves the host. */
type SummaryAuthorization = { readonly apiKey: string } | { readonly bearer: "summary" };

/** The settings of the summary feature. */
export class SummaryController extends ChangeNotifier {
  private readonly preferences: Preferences;
  private readonly defaultBaseUrl: string;
  private readonly hasBuiltinKey: boolean;
  private isEnabled: boolean;
  private url: string;
  private key: string | null;
  /** The only address that gets the key. */
  private keyUrl: string;
  private modelName: string;

  constructor({ preferences, settings, http }: SummaryServices) {
    super();
    this.preferences = preferences;
    this.defaultBaseUrl = withoutEndingSlashes(settings.summaryUrl);
    this.hasBuiltinKey = http.hasBearer("summary");
    this.isEnabled = preferences.getBool("summary.enabled") ?? true;
    this.url = preferences.getString("summary.baseUrl") ?? this.defaultBaseUrl;
    this.key = preferences.getString("summary.apiKey")?.trim() || null;
    this.keyUrl = preferences.getString("summary.apiKeyUrl") ?? this.url;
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
    this.save({ "summary.baseUrl": this.storedUrl, "summary.apiKeyUrl": this.key ? this.keyUrl : undefined });
  }

  /** The user's own for this address; null without one. */
  get apiKey(): string | null {
    return this.keyUrl === this.url ? this.key : null;
  }

  set apiKey(text: string) {
    const key = text.trim() || null;
    if (key === this.key && this.keyUrl === this.url) return;
    this.key = key;
    this.keyUrl = this.url;
    // Whoever types a key wants to use it.
    if (key !== null) this.isEnabled = true;
    this.save({
      "summary.apiKey": key ?? undefined,
      "summary.apiKeyUrl": key ? this.keyUrl : undefined,
      "summary.enabled": this.isEnabled,
    });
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
      "summary.baseUrl": undefined,
      "summary.model": this.modelName,
      "summary.apiKey": undefined,
      "summary.apiKeyUrl": undefined,
    });
  }

  get isUsingBuiltinApiKey(): boolean {
    return this.authorization !== null && "bearer" in this.authorization;
  }

  /** Null without a key that fits: the build's own is only for the build's own service. */
  get authorization(): SummaryAuthorization | null {
    if (this.apiKey !== null) return { apiKey: this.apiKey };
    return this.hasBuiltinKey && this.url === this.defaultBaseUrl ? { bearer: "summary" } : null;
  }

  /** Whether chats may and can be summarised. Services on the user's own machine need no key. */
  get isConfigured(): boolean {
    return this.isEnabled && /^https?:/i.test(this.url) && URL.canParse(this.url);
  }

  /** The build's own address isn't stored: another build may have another one. */
  private get storedUrl(): string | undefined {
    return this.url === this.defaultBaseUrl ? undefined : this.url;
  }

  /** When the user last changed any of it. */
  get changedAt(): number {
    return this.preferences.getDouble("summary.changedAt") ?? 0;
  }

  /** Undefined removes. */
  private save(changes: Readonly<Record<string, PreferenceValue | undefined>>): void {
    for (const [key, value] of Object.entries({ ...changes, "summary.changedAt": presentTime() }))
      remember(this.preferences, key, value);
    this.notifyListeners();
  }
}

function withoutEndingSlashes(text: string): string {
  return text.replace(/\/+$/, "");
}
