/*
 * Holds the translation settings in memory, filled once from the preferences, for the settings
 * page and the translator to read. A setter compares first, then changes its field, and last goes
 * through save, which stores the value and tells the listeners; so listeners find the new state,
 * and an unchanged value causes neither. The target is kept as chosen, and "auto" becomes a real
 * language only when it is read.
 */
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { currentLocalization } from "../../l10n/currentLocalization.ts";
import type { Preferences, PreferenceValue } from "../../platform/Preferences.ts";
import { remember } from "../../platform/remember.ts";
import { TranslationProvider } from "./TranslationProvider.ts";
import { translationLanguages } from "./translationLanguages.ts";

/** Into whatever language the program speaks. */
export const automatic = "auto";

/** Where web services are, and what lets the user in. */
export type TranslationAccess = "lingvaEndpoint" | "libreTranslateEndpoint" | "libreTranslateApiKey";

/** Whether messages can be translated, by whom and into what. */
export class TranslationController extends ChangeNotifier {
  private isEnabled: boolean;
  private chosenProvider: TranslationProvider;
  /** A language, or `automatic`. */
  chosenTarget: string;
  private readonly access: Record<TranslationAccess, string>;

  constructor(
    private readonly preferences: Preferences,
    defaultLingvaEndpoint: string,
  ) {
    super();
    this.isEnabled = preferences.getBool("translation.enabled") ?? false;
    this.chosenProvider = TranslationProvider.fromStorage(preferences.getString("translation.provider"));
    this.chosenTarget = preferences.getString("translation.targetLanguage") || automatic;
    // The defaults apply only when nothing is stored: ?? keeps an empty text, so a cleared Lingva
    // address isn't replaced here. The target above uses ||, so there an empty text means
    // automatic.
    this.access = {
      lingvaEndpoint: preferences.getString("translation.lingvaEndpoint") ?? defaultLingvaEndpoint,
      libreTranslateEndpoint: preferences.getString("translation.libreTranslateEndpoint") ?? "",
      libreTranslateApiKey: preferences.getString("translation.libreTranslateApiKey") ?? "",
    };
  }

  get enabled(): boolean {
    return this.isEnabled;
  }

  set enabled(value: boolean) {
    if (value === this.isEnabled) return;
    this.isEnabled = value;
    this.save("translation.enabled", value);
  }

  get provider(): TranslationProvider {
    return this.chosenProvider;
  }

  set provider(value: TranslationProvider) {
    if (value === this.chosenProvider) return;
    this.chosenProvider = value;
    this.save("translation.provider", TranslationProvider.storageKey(value));
  }

  get targetLanguageCode(): string {
    // Worked out at each read, so the automatic target follows the program's language. Don't write
    // the result back: that would turn "auto" into a fixed language.
    return this.chosenTarget === automatic ? currentLocalization.value.tag : this.chosenTarget;
  }

  set targetLanguageCode(code: string) {
    const target = code || automatic;
    if (target === this.chosenTarget) return;
    this.chosenTarget = target;
    this.save("translation.targetLanguage", target);
  }

  /** The service that the build names is asked when it is empty. */
  get lingvaEndpoint(): string {
    return this.access.lingvaEndpoint;
  }

  get libreTranslateEndpoint(): string {
    return this.access.libreTranslateEndpoint;
  }

  get libreTranslateApiKey(): string {
    return this.access.libreTranslateApiKey;
  }

  setAccess(name: TranslationAccess, text: string): void {
    if (text === this.access[name]) return;
    // Must come before the new address is stored, since forgetKey compares it with the old one,
    // which it reads from the getter.
    if (name === "libreTranslateEndpoint") this.forgetKey(text);
    this.access[name] = text;
    this.save(`translation.${name}`, text);
  }

  /** It is only for the server that it was typed in for. */
  private forgetKey(nextAddress: string): void {
    const server = URL.parse(this.libreTranslateEndpoint);
    // A new path on the same server keeps the key; another scheme, host or port, or a text that
    // doesn't parse, empties it. When the old address has no host there is nothing to compare, and
    // the key stays.
    if (server?.host && server.origin !== URL.parse(nextAddress)?.origin)
      this.setAccess("libreTranslateApiKey", "");
  }

  get targetLanguageLabel(): string {
    return TranslationController.labelForTarget(this.targetLanguageCode);
  }

  static labelForTarget(code: string): string {
    // The added hyphens make only whole subtags match: "pt-BR-" starts with "pt-", but "kok-"
    // doesn't start with "ko-".
    const known = translationLanguages.find((language) => `${code}-`.startsWith(`${language.code}-`));
    return known?.labelKey ?? code;
  }

  /**
   * Trims first, so that slashes before trailing blanks go too: "host/api// " becomes "host/api".
   */
  static normalizeEndpoint(text: string): string {
    return text.trim().replace(/\/+$/, "");
  }

  private save(key: string, value: PreferenceValue): void {
    remember(this.preferences, key, value);
    this.notifyListeners();
  }
}
