import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { PrefsMigration } from "../../platform/PrefsMigration.ts";

const enabledKey = "zelk.ghostMode.enabled";

/** While it is on, nobody learns which messages the user has read. */
export class GhostModeController extends ChangeNotifier {
  private isEnabled: boolean;

  constructor(private readonly preferences: Preferences) {
    super();
    this.isEnabled = PrefsMigration.getBool(preferences, enabledKey) ?? false;
  }

  get suppressReadReceipts(): boolean {
    return this.isEnabled;
  }

  get enabled(): boolean {
    return this.isEnabled;
  }

  async setEnabled(value: boolean): Promise<void> {
    if (value === this.isEnabled) return;
    this.isEnabled = value;
    this.notifyListeners();
    await this.preferences.set(enabledKey, value);
  }
}
