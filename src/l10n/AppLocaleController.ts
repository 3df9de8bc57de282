import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import type { Preferences } from "../platform/Preferences.ts";
import { remember } from "../platform/remember.ts";
import type { AppLocalizations } from "./AppLocalizations.ts";
import { AppStrings } from "./AppStrings.ts";
import { currentLocalization } from "./currentLocalization.ts";
import { deviceLocale } from "./deviceLocale.ts";
import { isSameLocale, type Locale, localeFromTag, localeToTag } from "./Locale.ts";
import { isSupportedLocale, optionFor } from "./supportedLocales.ts";

const preferenceKey = "app.locale";

/** The language that the user picked for the program; none follows the device. */
export class AppLocaleController extends ChangeNotifier {
  private picked: Locale | null;

  constructor(private readonly preferences: Preferences) {
    super();
    const stored = localeFromTag(preferences.getString(preferenceKey));
    this.picked = stored && isSupportedLocale(stored) ? optionFor(stored).locale : null;
  }

  get locale(): Locale | null {
    return this.picked;
  }

  set locale(next: Locale | null) {
    const resolved = next && optionFor(next).locale;
    if (isSameLocale(resolved, this.picked)) return;
    this.picked = resolved;
    remember(this.preferences, preferenceKey, resolved ? localeToTag(resolved) : undefined);
    this.notifyListeners();
  }

  /** Shows the program in the picked language or the device's. Await it before the first view. */
  apply(): Promise<void> {
    return currentLocalization.load(this.picked ?? deviceLocale());
  }

  /** The language's own name. */
  labelFor(locale: Locale): string {
    return AppStrings.t(optionFor(locale).label);
  }

  selectedLabel(l10n: AppLocalizations): string {
    return this.picked ? this.labelFor(this.picked) : l10n.t("appLocaleFollowSystem");
  }
}
