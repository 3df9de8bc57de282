import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { debugLog } from "../../base/debugLog.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { remember } from "../../platform/remember.ts";
import type { ThemeController } from "../../theme/ThemeController.ts";
import { KeywordBlocker } from "../keywords/KeywordBlocker.ts";

const enabledKey = "cleanModeEnabled";
const introSeenKey = "cleanModeIntroSeen";
const snapshotKey = "cleanModeSnapshot";

/** What clean mode turns off and later puts back. */
const switches = ["showChannelsTab", "showMemberTags", "showMessageMetaIndicators"] as const;

type QuietTheme = Pick<ThemeController, (typeof switches)[number]>;

/** One switch for a quiet program: no ads, keyword filtering on, and less to see around the messages. */
export class CleanModeController extends ChangeNotifier {
  static readonly shared = new CleanModeController();

  private services: { readonly preferences: Preferences; readonly theme: QuietTheme } | null = null;
  private isEnabled = false;
  private hasSeenIntro = false;

  constructor(private readonly keywords = KeywordBlocker.shared) {
    super();
  }

  /** For code that has no access to the models. */
  static get active(): boolean {
    return CleanModeController.shared.isEnabled;
  }

  initialize(preferences: Preferences, theme: QuietTheme): void {
    this.services = { preferences, theme };
    this.isEnabled = preferences.getBool(enabledKey) ?? false;
    this.hasSeenIntro = preferences.getBool(introSeenKey) ?? false;
  }

  get enabled(): boolean {
    return this.isEnabled;
  }

  get introSeen(): boolean {
    return this.hasSeenIntro;
  }

  markIntroSeen(): void {
    this.hasSeenIntro = true;
    if (this.services) remember(this.services.preferences, introSeenKey, true);
  }

  async setEnabled(value: boolean): Promise<void> {
    if (value === this.isEnabled || !this.services) return;
    const { preferences, theme } = this.services;
    if (value) {
      const snapshot = Object.fromEntries(switches.map((name) => [name, theme[name]]));
      await preferences.set(snapshotKey, JSON.stringify(snapshot));
      this.keywords.ensureStarterKeywords();
      this.keywords.setFilteringEnabled(true);
      for (const name of switches) theme[name] = false;
    } else {
      this.keywords.setFilteringEnabled(false);
      restore(preferences.getString(snapshotKey), theme);
    }
    this.isEnabled = value;
    const isStored = preferences.set(enabledKey, value);
    this.notifyListeners();
    await isStored;
  }
}

function restore(snapshot: string | undefined, theme: QuietTheme): void {
  if (!snapshot) return;
  try {
    const values = JSON.parse(snapshot) as Partial<Record<string, unknown>> | null;
    for (const name of switches) {
      const value = values?.[name];
      if (typeof value === "boolean") theme[name] = value;
    }
  } catch (error) {
    debugLog(`CleanMode restore failed: ${error}`);
  }
}
