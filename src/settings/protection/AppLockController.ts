import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { sha256Hex } from "../../base/sha256Hex.ts";
import type { LifecycleState } from "../../platform/AppLifecycle.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { PrefsMigration } from "../../platform/PrefsMigration.ts";

const enabledKey = "zelk.appLock.enabled";
const pinHashKey = "zelk.appLock.pinHash";
const decoyPinHashKey = "zelk.appLock.decoyPinHash";

/**
 * Hides the program behind a PIN whenever it leaves the foreground. A second PIN opens it as a decoy,
 * in which there is nothing to find.
 */
export class AppLockController extends ChangeNotifier {
  private isEnabled: boolean;
  private isLocked: boolean;
  private isDecoy = false;
  private pinHash: string | null;
  private decoyPinHash: string | null;

  /** A program whose lock is on starts locked. */
  constructor(private readonly preferences: Preferences) {
    super();
    this.pinHash = PrefsMigration.getString(preferences, pinHashKey) || null;
    this.decoyPinHash = PrefsMigration.getString(preferences, decoyPinHashKey) || null;
    this.isEnabled = (PrefsMigration.getBool(preferences, enabledKey) ?? false) && this.pinHash !== null;
    this.isLocked = this.isEnabled;
  }

  static isValidPin(text: string): boolean {
    return /^[0-9]{4,}$/.test(text);
  }

  get enabled(): boolean {
    return this.isEnabled;
  }

  /** The PIN pad covers the program. */
  get locked(): boolean {
    return this.isLocked;
  }

  /** The program was opened with the decoy PIN: chats, contacts and search show nothing. */
  get decoyMode(): boolean {
    return this.isDecoy;
  }

  get hasDecoyPin(): boolean {
    return this.decoyPinHash !== null;
  }

  /** Opens the program when the PIN is right. */
  verifyPin(pin: string): boolean {
    if (!this.isEnabled) return false;
    const digest = sha256Hex(pin);
    if (digest !== this.decoyPinHash && digest !== this.pinHash) return false;
    this.isDecoy = digest === this.decoyPinHash;
    this.isLocked = false;
    this.notifyListeners();
    return true;
  }

  /** Turns the lock on with this PIN, or changes the PIN. */
  async setPin(pin: string): Promise<void> {
    if (this.isDecoy || !AppLockController.isValidPin(pin)) return;
    this.pinHash = sha256Hex(pin);
    if (this.decoyPinHash === this.pinHash) this.decoyPinHash = null;
    this.isEnabled = true;
    this.isLocked = false;
    this.notifyListeners();
    // All at once, since the program may end at any moment. The decoy goes first: as the only PIN left it would shut the
    // user out.
    await Promise.all([
      this.decoyPinHash === null && this.preferences.remove(decoyPinHashKey),
      this.preferences.set(pinHashKey, this.pinHash),
      this.preferences.set(enabledKey, true),
    ]);
  }

  /** Without a PIN there is no decoy any more. False when the PIN can't be taken. */
  async setDecoyPin(pin: string | null): Promise<boolean> {
    if (this.isDecoy) return false;
    if (!pin) {
      this.decoyPinHash = null;
      this.notifyListeners();
      await this.preferences.remove(decoyPinHashKey);
      return true;
    }
    if (!AppLockController.isValidPin(pin) || sha256Hex(pin) === this.pinHash) return false;
    this.decoyPinHash = sha256Hex(pin);
    this.notifyListeners();
    await this.preferences.set(decoyPinHashKey, this.decoyPinHash);
    return true;
  }

  async disable(): Promise<void> {
    if (this.isDecoy) return;
    this.isEnabled = false;
    this.isLocked = false;
    this.pinHash = null;
    this.decoyPinHash = null;
    this.notifyListeners();
    await Promise.all([
      this.preferences.set(enabledKey, false),
      this.preferences.remove(pinHashKey),
      this.preferences.remove(decoyPinHashKey),
    ]);
  }

  lock(): void {
    if (!this.isEnabled || this.isLocked) return;
    this.isLocked = true;
    this.isDecoy = false;
    this.notifyListeners();
  }

  onLifecycle(state: LifecycleState): void {
    if (state === "paused" || state === "inactive") this.lock();
  }
}
