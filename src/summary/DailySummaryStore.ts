import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { dayBefore } from "../base/dayBefore.ts";
import { presentTime } from "../base/presentTime.ts";
import { Reader } from "../base/Reader.ts";
import { reportError } from "../base/reportError.ts";
import { twoDigits } from "../base/twoDigits.ts";
import type { Preferences } from "../platform/Preferences.ts";
import { remember } from "../platform/remember.ts";
import { StoredValue } from "../platform/StoredValue.ts";
import { perAccount } from "../tdlib/perAccount.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";
import { type SummarySource, summarySource } from "./fetchSummaryHistory.ts";

/** After the first try of a day; then twice as long each time. */
const retryAfterMs = 30 * 60 * 1000;
/** Each may cost money. */
const mostTries = 4;
/** One on which the clocks change, and a post that was late. */
const longestDayMs = 26 * 60 * 60 * 1000;
/** Another machine of the user's may be set to an earlier time. What was missed the day before is mostly posted in the morning. */
const earlierTimesMs = 6 * 60 * 60 * 1000;
/** Which settings of the service the noted failures belong to. */
const settingsKey = "dailySummaries.settings";

/** A summary that is about to be sent, or was: whoever notes this knows what to look for after a crash. */
export interface DailySummaryPosting {
  /** As YYYY-MM-DD. */
  readonly day: string;
  /** Unix time, seconds. */
  readonly since: number;
  readonly caption: string;
}

/** What the service was asked for a day. */
interface AskedSummary extends SummarySource {
  readonly day: string;
  /** Its answer, which was paid for. */
  readonly raw?: string;
}

/** How often the summary of a day was tried for, as noted before the latest try began. */
interface DailySummaryTries {
  readonly day: string;
  readonly count: number;
}

interface DailySummaryFailureNote {
  /** In the user's words. */
  readonly reason: string;
  /** That day's summary won't come. */
  readonly isLasting: boolean;
  /** Nor any other, as the settings of the service are. */
  readonly needsSettings: boolean;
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
  readonly needsSettings?: boolean;
  /** The user knows of the failure. */
  readonly isTold?: boolean;
  readonly tries?: DailySummaryTries;
  /** Kept until it is posted. */
  readonly summary?: AskedSummary;
  readonly posting?: DailySummaryPosting;
  /** The small group that this chat was when the last one was posted. */
  readonly formerId?: number;
}

type Configs = Readonly<Record<number, DailySummaryChatConfig>>;

const standard: DailySummaryChatConfig = { enabled: false, hour: 21, minute: 0 };
const untried = {
  lastAttempt: undefined,
  failure: undefined,
  needsSettings: undefined,
  isTold: undefined,
  tries: undefined,
};

const settledPost = { posting: undefined, summary: undefined, formerId: undefined };

/** The chats of an account that get a daily summary. */
export class DailySummaryStore extends ChangeNotifier {
  static readonly of = perAccount((td: TdAccount) => new DailySummaryStore(td.preferences));

  private readonly configs: StoredValue<Configs>;

  constructor(private readonly preferences: Preferences) {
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

  /** The chat goes on as another one. What was chosen there already stands. */
  async move(chatId: number, successorId: number): Promise<void> {
    const { [chatId]: config, ...others } = this.configs.value;
    await this.configs.set({ [successorId]: { ...config!, formerId: chatId }, ...others });
    this.notifyListeners();
  }

  markSent(chatId: number, day: string): Promise<void> {
    return this.change(chatId, { lastSent: day, lastSentAt: presentTime(), ...settledPost, ...untried });
  }

  /** It is still open what became of the post. */
  markAttempt(chatId: number): Promise<void> {
    return this.change(chatId, { lastAttempt: presentTime(), failure: undefined });
  }

  /** Comes before whatever may cost money: a crash doesn't make it forgotten. */
  markTry(chatId: number, summary: AskedSummary): Promise<void> {
    const { day } = summary;
    return this.change(chatId, { summary, tries: { day, count: this.triesOf(chatId, day) + 1 } });
  }

  markFailure(chatId: number, { reason, isLasting, needsSettings }: DailySummaryFailureNote): Promise<void> {
    const { tries, summary } = this.configFor(chatId);
    return this.change(chatId, {
      summary: summary?.raw === undefined ? undefined : summary,
      lastAttempt: presentTime(),
      failure: reason,
      needsSettings,
      tries: tries && isLasting ? { ...tries, count: mostTries } : tries,
    });
  }

  markTold(chatId: number): Promise<void> {
    return this.change(chatId, { isTold: true });
  }

  markPaid(chatId: number, summary: AskedSummary): Promise<void> {
    return this.change(chatId, { summary });
  }

  markPosting(chatId: number, posting: DailySummaryPosting | undefined): Promise<void> {
    return this.change(chatId, { posting });
  }

  /**
   * What the service refused says nothing of how it is set now. The time of the change is only a name for its settings: the
   * clock may have been wrong.
   */
  heedSettings(changedAt: number): void {
    if (changedAt === (this.preferences.getDouble(settingsKey) ?? 0)) return;
    remember(this.preferences, settingsKey, changedAt);
    for (const chatId of this.enabledChatIds) this.change(chatId, untried).catch(reportError);
  }

  /** What failed is tried again after growing waits, a few times a day. */
  shouldSendNow(chatId: number, now = new Date(presentTime())): boolean {
    const day = this.dueDay(chatId, now);
    const { lastAttempt, needsSettings } = this.configFor(chatId);
    if (day === undefined || needsSettings) return false;
    const tries = this.triesOf(chatId, day);
    if (tries >= mostTries) return false;
    const wait = retryAfterMs * 2 ** Math.max(0, tries - 1);
    return lastAttempt === undefined || Math.abs(now.getTime() - lastAttempt) >= wait;
  }

  /** The day whose summary is due: today's from its time on, and before that the one that the program missed. */
  dueDay(chatId: number, now = new Date(presentTime())): string | undefined {
    const { enabled, hour, minute, lastSent } = this.configFor(chatId);
    const isTime = now.getHours() * 60 + now.getMinutes() >= hour * 60 + minute;
    if (!enabled || this.hasToday(chatId, now)) return undefined;
    if (isTime) return DailySummaryStore.dayKey(now);
    const yesterday = DailySummaryStore.dayKey(dayBefore(now));
    return lastSent !== undefined && lastSent < yesterday ? yesterday : undefined;
  }

  /** Unix time: what was posted before isn't the summary of that day. */
  earliestPost(chatId: number, day: string): number {
    const { hour, minute, lastSentAt = 0 } = this.configFor(chatId);
    const due = Date.parse(`${day}T${twoDigits(hour)}:${twoDigits(minute)}`);
    // Telegram may have dated the last one a few seconds later.
    return Math.max(due - earlierTimesMs, lastSentAt + 5000) / 1000;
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

  private triesOf(chatId: number, day: string): number {
    const { tries } = this.configFor(chatId);
    return tries?.day === day ? tries.count : 0;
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
  const { hour, minute, lastSent, lastSentAt, lastAttempt, failure } = json;
  return {
    enabled: json.enabled === true,
    hour: typeof hour === "number" ? clamp(hour, 23) : standard.hour,
    minute: typeof minute === "number" ? clamp(minute, 59) : standard.minute,
    lastSent: typeof lastSent === "string" ? lastSent : undefined,
    lastSentAt: typeof lastSentAt === "number" ? lastSentAt : undefined,
    lastAttempt: typeof lastAttempt === "number" ? lastAttempt : undefined,
    failure: typeof failure === "string" ? failure : undefined,
    needsSettings: json.needsSettings === true || undefined,
    isTold: json.isTold === true || undefined,
    tries: known(readTries, json.tries),
    summary: known(readAsked, json.summary),
    posting: known(readPosting, json.posting),
    formerId: known(Reader.number, json.formerId),
  };
}

const readTries = Reader.fields<DailySummaryTries>({
  day: Reader.text,
  count: Reader.number,
});
const readAsked = Reader.fields<AskedSummary>({
  ...summarySource,
  day: Reader.text,
  raw: Reader.optional(Reader.text),
});
const readPosting = Reader.fields<DailySummaryPosting>({
  day: Reader.text,
  since: Reader.number,
  caption: Reader.text,
});

function known<T>(read: Reader<T>, value: unknown): T | undefined {
  try {
    return read(value);
  } catch {
    return undefined;
  }
}
