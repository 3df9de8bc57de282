/*
 * Keeps track of the chosen app icon and switches it through the native channel. initialize
 * reconciles the stored key with the icon the platform reports; later changes go through
 * setVariant, which shows the new choice at once and takes it back if the switch fails. Listeners
 * are notified after every change of the selection or the busy state.
 */
import type { NativeChannels } from "../../../protocol/NativeChannels.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { remember } from "../../platform/remember.ts";
import { AppIconVariant } from "./AppIconVariant.ts";

export const appIconKey = "selected_app_icon";

/** Which of its icons the program shows. */
export class AppIconController extends ChangeNotifier {
  private current: AppIconVariant = AppIconVariant.defaultIcon;
  private isSupported = false;
  private isBusy = false;

  constructor(
    private readonly preferences: Preferences,
    private readonly icon: NativeChannels["zelk/app_icon"],
  ) {
    super();
  }

  get selected(): AppIconVariant {
    return this.current;
  }

  /** Whether the icon can be switched here. */
  get supported(): boolean {
    return this.isSupported;
  }

  get busy(): boolean {
    return this.isBusy;
  }

  async initialize(): Promise<void> {
    this.current = AppIconVariant.fromKey(this.preferences.getString(appIconKey));
    try {
      this.isSupported = await this.icon.isSupported();
      const shown = await this.icon.currentIcon();
      // The icon really shown wins over the stored key. An empty answer leaves the stored one
      // selected.
      if (shown) this.current = AppIconVariant.fromKey(shown);
      remember(this.preferences, appIconKey, this.current.key);
    } catch {
      // Also reached when isSupported answered true but currentIcon failed, so the earlier answer
      // has to be withdrawn. The selection read from storage stays.
      this.isSupported = false;
    }
    this.notifyListeners();
  }

  /** False when the icon couldn't be switched and stays what it was. */
  async setVariant(variant: AppIconVariant): Promise<boolean> {
    if (this.isBusy || variant.key === this.current.key) return true;
    const before = this.current;
    this.current = variant;
    this.isBusy = true;
    this.notifyListeners();
    try {
      // The platform goes first: if it refuses, the new key is not written to storage.
      await this.icon.setIcon({ name: variant.key });
      await this.preferences.set(appIconKey, variant.key);
      return true;
    } catch {
      this.current = before;
      return false;
    } finally {
      // Runs after both returns, when a failed switch has already put the old icon back, so
      // listeners see the final selection and the end of the work together.
      this.isBusy = false;
      this.notifyListeners();
    }
  }

  /** An unknown key stands for the default icon. */
  selectByKey(key: string): Promise<boolean> {
    return this.setVariant(AppIconVariant.fromKey(key));
  }
}
