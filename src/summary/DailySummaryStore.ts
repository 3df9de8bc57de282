import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { dayBefore } from "../base/dayBefore.ts";
import { presentTime } from "../base/presentTime.ts";
import { Reader } from "../base/Reader.ts";
import { twoDigits } from "../base/twoDigits.ts";
import type { Preferences } from "../platform/Preferences.ts";
import { StoredValue } from "../platform/StoredValue.ts";
import { perAccount } from "../tdlib/perAccount.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";

const retryAfterMs = 30 * 60 * 1000;
/** One on which the clocks change, and a post that was late. */
const longestDayMs = 26 * 60 * 60 * 1000;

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
  /** The day of the last one, as YYYY-MM-DD. Nothing is owed for those before. */
  readonly lastSent?: string;
  /** When that was posted: the next one goes on from there. Milliseconds. */
  readonly lastSentAt?: number;
  /** When it last failed. */
  readonly lastAttempt?: number;
  /** Why, in the user's words. */
  readonly failure?: string;
  readonly posting?: DailySummaryPosting;
}

type Configs = Readonly<Record<number, DailySummaryChatConfig>>;

const standard: DailySummaryChatConfig = { enabled: false, hour: 21, minute: 0 };
const untried = { lastAttempt: undefined, failure: undefined };

/** The chats of an account that get a daily summary. */
export class DailySummaryStore extends ChangeNotifier {
  static readonly of = perAccount((td: TdAccount) => new DailySummaryStore(td.preferences));

  private readonly configs: StoredValue<Configs>;

  constructor(preferences: Preferences) {
    super();
    this.configs = new StoredValue<Configs>(preferences, "dailySummaries", read);
  }

  configFor(chatId: number): DailySummaryChatConfig {
    return this.configs.value[chatId] ?? standard;
  }

  /** A chat that is turned on after its time gets its summary the same day, unless it had one already. */
  setEnabled(chatId: number, enabled: boolean): Promise<void> {
    return this.change(chatId, { enabled, ...this.settled(chatId), ...untried });
  }

  setSendTime(chatId: number, hour: number, minute: number): Promise<void> {
    return this.change(chatId, {
      hour: clamp(hour, 23),
      minute: clamp(minute, 59),
      ...this.settled(chatId),
      ...untried,
    });
  }

  markSent(chatId: number, day: string): Promise<void> {
    return this.change(chatId, { lastSent: day, lastSentAt: presentTime(), posting: undefined, ...untried });
  }

  /** Without a failure it is still open what became of the post. */
  markAttempt(chatId: number, failure?: string): Promise<void> {
    return this.change(chatId, { lastAttempt: presentTime(), failure });
  }

  markPosting(chatId: number, posting: DailySummaryPosting | undefined): Promise<void> {
    return this.change(chatId, { posting });
  }

  shouldSendNow(chatId: number, now = new Date(presentTime())): boolean {
    return this.dueDay(chatId, now) !== undefined;
  }

  /** The day whose summary is due: today's from its time on, and before that the one that the program missed. */
  dueDay(chatId: number, now = new Date(presentTime())): string | undefined {
    const { enabled, hour, minute, lastSent, lastAttempt } = this.configFor(chatId);
    const isTime = now.getHours() * 60 + now.getMinutes() >= hour * 60 + minute;
    const mayTry = lastAttempt === undefined || Math.abs(now.getTime() - lastAttempt) >= retryAfterMs;
    if (!enabled || !mayTry || this.hasToday(chatId, now)) return undefined;
    if (isTime) return DailySummaryStore.dayKey(now);
    const yesterday = DailySummaryStore.dayKey(dayBefore(now));
    return lastSent !== undefined && lastSent < yesterday ? yesterday : undefined;
  }

  /** When the last one was posted, if more than a day has gone by since: the next one tells of all that time. */
  missedSince(chatId: number, now: Date): number | undefined {
    const { lastSentAt = Number.POSITIVE_INFINITY } = this.configFor(chatId);
    return now.getTime() - lastSentAt > longestDayMs ? lastSentAt : undefined;
  }

  get enabledChatIds(): readonly number[] {
    return Object.entries(this.configs.value).flatMap(([id, { enabled }]) => (enabled ? Number(id) : []));
  }

  /** The local day, as YYYY-MM-DD. */
  static dayKey(time = new Date(presentTime())): string {
    const year = String(time.getFullYear()).padStart(4, "0");
    return `${year}-${twoDigits(time.getMonth() + 1)}-${twoDigits(time.getDate())}`;
  }

  /** Beyond the date line the user may have the same day again, or one that was told yesterday. */
  private hasToday(chatId: number, now: Date): boolean {
    const { lastSent, lastSentAt = now.getTime() } = this.configFor(chatId);
    const day = DailySummaryStore.dayKey(now);
    return (
      lastSent !== undefined && lastSent >= day && DailySummaryStore.dayKey(new Date(lastSentAt)) === day
    );
  }

  /** From now on, what the program missed before isn't owed any more. */
  private settled(chatId: number): Partial<DailySummaryChatConfig> {
    const now = new Date(presentTime());
    const { lastSent, lastSentAt } = this.configFor(chatId);
    if (this.hasToday(chatId, now)) return { lastSent, lastSentAt };
    return { lastSent: DailySummaryStore.dayKey(dayBefore(now)), lastSentAt: undefined };
  }

  private async change(chatId: number, values: Partial<DailySummaryChatConfig>): Promise<void> {
    await this.configs.set({ ...this.configs.value, [chatId]: { ...this.configFor(chatId), ...values } });
    this.notifyListeners();
  }
}

function clamp(value: number, max: number): number {
  return Math.min(max, Math.max(0, Math.trunc(value)));
}

function read(stored: unknown = {}): Configs {
  const entries = Object.entries(Reader.object(stored));
  return Object.fromEntries(
    entries.flatMap(([id, value]) =>
      /^-?\d+$/.test(id) && typeof value === "object" && value !== null
        ? [[id, parseConfig({ ...value })]]
        : [],
    ),
  );
}

function parseConfig(json: Readonly<Record<string, unknown>>): DailySummaryChatConfig {
  const { hour, minute, lastSent, lastSentAt, lastAttempt, failure, posting } = json;
  return {
    enabled: json.enabled === true,
    hour: typeof hour === "number" ? clamp(hour, 23) : standard.hour,
    minute: typeof minute === "number" ? clamp(minute, 59) : standard.minute,
    lastSent: typeof lastSent === "string" ? lastSent : undefined,
    lastSentAt: typeof lastSentAt === "number" ? lastSentAt : undefined,
    lastAttempt: typeof lastAttempt === "number" ? lastAttempt : undefined,
    failure: typeof failure === "string" ? failure : undefined,
    posting: isPosting(posting) ? posting : undefined,
  };
}

function isPosting(value: unknown): value is DailySummaryPosting {
  if (typeof value !== "object" || value === null) return false;
  const { day, since, caption } = value as Record<string, unknown>;
  return typeof day === "string" && typeof since === "number" && typeof caption === "string";
}
