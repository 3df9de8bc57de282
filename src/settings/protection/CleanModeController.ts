import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { debugLog } from "../../base/debugLog.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { remember } from "../../platform/remember.ts";
import type { ThemeController } from "../../theme/ThemeController.ts";
import type { KeywordBlocker } from "../keywords/KeywordBlocker.ts";

const enabledKey = "cleanModeEnabled";
const introSeenKey = "cleanModeIntroSeen";
const snapshotKey = "cleanModeSnapshot";

/** What clean mode turns off and later puts back. */
const switches = ["showChannelsTab", "showMemberTags", "showMessageMetaIndicators"] as const;

type QuietTheme = Pick<ThemeController, (typeof switches)[number]>;

/** One switch for a quiet program: no ads, keyword filtering on, and less to see around the messages. */
export class CleanModeController extends ChangeNotifier {
  private isEnabled: boolean;
  private hasSeenIntro: boolean;

  constructor(
    private readonly preferences: Preferences,
    private readonly theme: QuietTheme,
    private readonly keywords: KeywordBlocker,
  ) {
    super();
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
    remember(this.preferences, introSeenKey, true);
  }

  async setEnabled(value: boolean): Promise<void> {
    if (value === this.isEnabled) return;
    const { preferences, theme } = this;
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
