import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { platform } from "../../platform/Platform.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { PrefsMigration } from "../../platform/PrefsMigration.ts";

const enabledKey = "zelk.ghostMode.enabled";

/** While it is on, nobody learns which messages the user has read. */
export class GhostModeController extends ChangeNotifier {
  static readonly shared = new GhostModeController();

  private preferences: Preferences | null = null;
  private isEnabled = false;

  static get suppressReadReceipts(): boolean {
    return GhostModeController.shared.isEnabled;
  }

  get suppressReadReceipts(): boolean {
    return this.isEnabled;
  }

  initialize(preferences: Preferences): void {
    this.preferences = preferences;
    this.isEnabled = PrefsMigration.getBool(preferences, enabledKey) ?? false;
  }

  get enabled(): boolean {
    return this.isEnabled;
  }

  async setEnabled(value: boolean): Promise<void> {
    if (value === this.isEnabled) return;
    this.isEnabled = value;
    this.notifyListeners();
    await (this.preferences ?? platform().preferences).set(enabledKey, value);
  }
}
