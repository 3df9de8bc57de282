import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { debugLog } from "../base/debugLog.ts";
import { reportError } from "../base/reportError.ts";
import { twoDigits } from "../base/twoDigits.ts";
import type { Preferences } from "../platform/Preferences.ts";
import type { TdClient } from "../tdlib/TdClient.ts";

const storageKey = "summary.daily.v1";
const retryAfterMs = 30 * 60 * 1000;

/** A summary that is about to be sent, or was: whoever notes this knows what to look for after a crash. */
export interface DailySummaryPosting {
  /** As YYYY-MM-DD. */
  readonly day: string;
  /** Unix time, seconds. */
  readonly since: number;
  readonly caption: string;
}

/** Whether and when a chat gets its daily summary, in local time. */
interface DailySummaryChatConfig {
  readonly enabled: boolean;
  readonly hour: number;
  readonly minute: number;
  /** The day of the last one, as YYYY-MM-DD. */
  readonly lastSent?: string;
  /** When it last failed. */
  readonly lastAttempt?: number;
  readonly posting?: DailySummaryPosting;
}

const standard: DailySummaryChatConfig = { enabled: false, hour: 21, minute: 0 };

/** The chats that get a daily summary, of all accounts; what is asked and changed is the active account's. */
export class DailySummaryStore extends ChangeNotifier {
  private readonly configs: Map<string, DailySummaryChatConfig>;

  constructor(
    private readonly preferences: Preferences,
    private readonly client: Pick<TdClient, "activeSlot">,
  ) {
    super();
    this.configs = load(preferences.getString(storageKey));
  }

  configFor(chatId: number, slot = this.client.activeSlot): DailySummaryChatConfig {
    return this.configs.get(keyOf(slot, chatId)) ?? standard;
  }

  /** A chat that is turned on after its time gets its summary the same day. */
  setEnabled(chatId: number, enabled: boolean): Promise<void> {
    return this.change(chatId, { enabled, ...(enabled && notSent) });
  }

  setSendTime(chatId: number, hour: number, minute: number): Promise<void> {
    return this.change(chatId, { hour: clamp(hour, 23), minute: clamp(minute, 59), ...notSent });
  }

  markSent(chatId: number, day: string, slot?: number): Promise<void> {
    return this.change(chatId, { lastSent: day, lastAttempt: undefined, posting: undefined }, slot);
  }

  markAttempt(chatId: number, slot?: number): Promise<void> {
    return this.change(chatId, { lastAttempt: Date.now() }, slot);
  }

  markPosting(chatId: number, posting: DailySummaryPosting | undefined, slot?: number): Promise<void> {
    return this.change(chatId, { posting }, slot);
  }

  /** The account is gone, and another one may get its slot. */
  forgetAccount(slot: number): void {
    const keys = [...this.configs.keys()].filter((key) => key.startsWith(keyOf(slot, "")));
    for (const key of keys) this.configs.delete(key);
    if (keys.length > 0) this.save().catch(reportError);
  }

  shouldSendNow(chatId: number, slot?: number): boolean {
    const { enabled, hour, minute, lastSent, lastAttempt } = this.configFor(chatId, slot);
    const now = new Date();
    const isTime = now.getHours() * 60 + now.getMinutes() >= hour * 60 + minute;
    const mayTry = lastAttempt === undefined || Math.abs(now.getTime() - lastAttempt) >= retryAfterMs;
    return enabled && isTime && mayTry && lastSent !== DailySummaryStore.dayKey(now);
  }

  get enabledChatIds(): readonly number[] {
    const prefix = keyOf(this.client.activeSlot, "");
    return [...this.configs]
      .filter(([key, config]) => config.enabled && key.startsWith(prefix))
      .map(([key]) => key.slice(prefix.length))
      .filter((id) => /^-?\d+$/.test(id))
      .map(Number);
  }

  /** The local day, as YYYY-MM-DD. */
  static dayKey(time = new Date()): string {
    const year = String(time.getFullYear()).padStart(4, "0");
    return `${year}-${twoDigits(time.getMonth() + 1)}-${twoDigits(time.getDate())}`;
  }

  private async change(
    chatId: number,
    values: Partial<DailySummaryChatConfig>,
    slot = this.client.activeSlot,
  ): Promise<void> {
    this.configs.set(keyOf(slot, chatId), { ...this.configFor(chatId, slot), ...values });
    await this.save();
    this.notifyListeners();
  }

  private save(): Promise<void> {
    return this.preferences.set(storageKey, JSON.stringify(Object.fromEntries(this.configs)));
  }
}

const notSent = { lastSent: undefined, lastAttempt: undefined, posting: undefined };

function keyOf(slot: number, chatId: number | ""): string {
  return `${slot}:${chatId}`;
}

function clamp(value: number, max: number): number {
  return Math.min(max, Math.max(0, Math.trunc(value)));
}

function load(stored: string | undefined): Map<string, DailySummaryChatConfig> {
  const configs = new Map<string, DailySummaryChatConfig>();
  if (!stored) return configs;
  try {
    const json: Record<string, unknown> = JSON.parse(stored) ?? {};
    for (const [key, value] of Object.entries(json)) {
      if (typeof value === "object" && value !== null) configs.set(key, parseConfig({ ...value }));
    }
  } catch (error) {
    debugLog(`DailySummaryStore load failed: ${error}`);
  }
  return configs;
}

function parseConfig(json: Readonly<Record<string, unknown>>): DailySummaryChatConfig {
  const { hour, minute, lastSent, lastAttempt, posting } = json;
  return {
    enabled: json.enabled === true,
    hour: typeof hour === "number" ? clamp(hour, 23) : standard.hour,
    minute: typeof minute === "number" ? clamp(minute, 59) : standard.minute,
    lastSent: typeof lastSent === "string" ? lastSent : undefined,
    lastAttempt: typeof lastAttempt === "number" ? lastAttempt : undefined,
    posting: isPosting(posting) ? posting : undefined,
  };
}

function isPosting(value: unknown): value is DailySummaryPosting {
  if (typeof value !== "object" || value === null) return false;
  const { day, since, caption } = value as Record<string, unknown>;
  return typeof day === "string" && typeof since === "number" && typeof caption === "string";
}
