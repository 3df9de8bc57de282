import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { presentTime } from "../base/presentTime.ts";
import { reportError } from "../base/reportError.ts";
import { AppLocalizations } from "./AppLocalizations.ts";
import type { Locale } from "./Locale.ts";
import { loadStringTable } from "./stringTables.ts";
import { english } from "./supportedLocales.ts";

const lookMs = 10_000;
/** It takes Telegram a moment to say by how much a clock is wrong. */
const settleMs = 1000;

/** The language that the program shows now: English until the first one is loaded. */
class CurrentLocalization extends ChangeNotifier {
  private current = new AppLocalizations(english.locale);
  private wanted = this.current;

  get value(): AppLocalizations {
    return this.current;
  }

  /** Shows the program in the language that fits the locale, as soon as its texts have arrived. */
  async load(locale: Locale): Promise<void> {
    const next = new AppLocalizations(locale);
    if (next.localeKey === this.wanted.localeKey) return;
    this.wanted = next;
    try {
      await loadStringTable(next.localeKey);
    } catch (error) {
      if (this.wanted === next) this.wanted = this.current;
      reportError(error);
      return;
    }
    // Another language may have been picked meanwhile.
    if (this.wanted === next) this.show(next);
  }

  /** The same language, for texts that are others now. */
  renew(): void {
    this.show(new AppLocalizations(this.current.locale));
  }

  private show(next: AppLocalizations): void {
    this.current = next;
    this.notifyListeners();
  }
}

/** What "today" and a time of day mean here and now. */
function calendar(): string {
  return `${new Date(presentTime()).toDateString()} ${new Intl.DateTimeFormat().resolvedOptions().timeZone}`;
}

/** Texts say "today" and when something was: on another day, or in another time zone, they are all asked for again. */
export function followCalendar(): void {
  let last = calendar();
  const look = () => {
    const now = calendar();
    const isNew = now !== last;
    if (isNew) currentLocalization.renew();
    last = now;
    const time = presentTime();
    const untilMidnight = new Date(time).setHours(24, 0, 0, 0) - time;
    // A machine that sleeps stops its timers, and nothing tells of its journeys.
    setTimeout(look, Math.min(isNew ? settleMs : lookMs, untilMidnight));
  };
  setTimeout(look, settleMs);
}

export const currentLocalization = new CurrentLocalization();
