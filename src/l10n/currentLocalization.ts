import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { reportError } from "../base/reportError.ts";
import { AppLocalizations } from "./AppLocalizations.ts";
import type { Locale } from "./Locale.ts";
import { loadStringTable } from "./stringTables.ts";
import { english } from "./supportedLocales.ts";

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

export const currentLocalization = new CurrentLocalization();
