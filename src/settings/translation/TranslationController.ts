import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { platform } from "../../platform/Platform.ts";
import type { Preferences, PreferenceValue } from "../../platform/Preferences.ts";
import { remember } from "../../platform/remember.ts";
import { TranslationProvider } from "./TranslationProvider.ts";
import { translationLanguages } from "./translationLanguages.ts";

const defaultTarget = "zh-Hans";

const targetOf = (code: string | undefined) => (!code || code === "auto" ? defaultTarget : code);

/** Whether messages can be translated, by whom and into what. */
export class TranslationController extends ChangeNotifier {
  private isEnabled: boolean;
  private chosenProvider: TranslationProvider;
  private target: string;
  readonly lingvaEndpoint: string;
  readonly libreTranslateEndpoint: string;
  readonly libreTranslateApiKey: string;

  constructor(
    private readonly preferences: Preferences,
    defaultLingvaEndpoint = platform().settings.lingvaUrl,
  ) {
    super();
    this.isEnabled = preferences.getBool("translation.enabled") ?? false;
    this.chosenProvider = TranslationProvider.fromStorage(preferences.getString("translation.provider"));
    this.target = targetOf(preferences.getString("translation.targetLanguage"));
    this.lingvaEndpoint = preferences.getString("translation.lingvaEndpoint") ?? defaultLingvaEndpoint;
    this.libreTranslateEndpoint = preferences.getString("translation.libreTranslateEndpoint") ?? "";
    this.libreTranslateApiKey = preferences.getString("translation.libreTranslateApiKey") ?? "";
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
    return this.target;
  }

  set targetLanguageCode(code: string) {
    const target = targetOf(code);
    if (target === this.target) return;
    this.target = target;
    this.save("translation.targetLanguage", target);
  }

  get targetLanguageLabel(): string {
    return TranslationController.labelForTarget(this.target);
  }

  static labelForTarget(code: string): string {
    const target = targetOf(code);
    const known = translationLanguages.find((language) => language.code === target);
    return (known ?? translationLanguages[0]!).labelKey;
  }

  static normalizeEndpoint(text: string): string {
    return text.trim().replace(/\/+$/, "");
  }

  /** As translation services name languages. */
  static normalizeLanguageCode(code: string): string {
    const lowerCase = code.toLowerCase();
    return lowerCase.startsWith("zh") ? "zh" : lowerCase.split("-")[0]!;
  }

  private save(key: string, value: PreferenceValue): void {
    remember(this.preferences, key, value);
    this.notifyListeners();
  }
}
