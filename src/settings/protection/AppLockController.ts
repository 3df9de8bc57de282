import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { sha256Hex } from "../../base/sha256Hex.ts";
import type { LifecycleState } from "../../platform/AppLifecycle.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { PrefsMigration } from "../../platform/PrefsMigration.ts";
import { shortestPin } from "./PinPadState.ts";
import { PinTries } from "./PinTries.ts";

const enabledKey = "zelk.appLock.enabled";
const pinHashKey = "zelk.appLock.pinHash";
const decoyPinHashKey = "zelk.appLock.decoyPinHash";
/** Only of the PIN that protects nothing: they would help to guess it. */
const decoyPartsKey = "zelk.appLock.decoyPinParts";

/**
 * Hides the program behind a PIN whenever it leaves the foreground. A second PIN opens it as a decoy,
 * in which there is nothing to find.
 */
export class AppLockController extends ChangeNotifier {
  readonly tries: PinTries;
  private isEnabled: boolean;
  private isLocked: boolean;
  private isDecoy = false;
  private pinHash: string | null;
  private decoyPinHash: string | null;
  /** Known as soon as the PIN was typed. */
  private pinParts: readonly string[] = [];

  /** A program whose lock is on starts locked. */
  constructor(private readonly preferences: Preferences) {
    super();
    this.tries = new PinTries(preferences);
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
    if (!this.isDecoy) this.pinParts = partsOf(pin);
    this.isLocked = false;
    this.notifyListeners();
    return true;
  }

  /** Turns the lock on with this PIN, or changes the PIN. */
  async setPin(pin: string): Promise<void> {
    if (this.isDecoy || !AppLockController.isValidPin(pin)) return;
    this.tries.forget();
    this.pinParts = partsOf(pin);
    this.pinHash = sha256Hex(pin);
    const decoyParts = this.preferences.getStringList(decoyPartsKey) ?? [];
    if (this.pinParts.includes(this.decoyPinHash ?? "") || decoyParts.includes(this.pinHash))
      this.decoyPinHash = null;
    this.isEnabled = true;
    this.isLocked = false;
    this.notifyListeners();
    // All at once, since the program may end at any moment. The decoy goes first: as the only PIN left it would shut the
    // user out.
    await Promise.all([
      this.decoyPinHash === null && this.removeDecoyPin(),
      this.preferences.set(pinHashKey, this.pinHash),
      this.preferences.set(enabledKey, true),
    ]);
  }

  /** Without a PIN there is no decoy any more. False when one of both PINs would hide the other. */
  async setDecoyPin(pin: string | null): Promise<boolean> {
    if (this.isDecoy) return false;
    if (!pin) {
      this.decoyPinHash = null;
      this.notifyListeners();
      await this.removeDecoyPin();
      return true;
    }
    const digest = sha256Hex(pin);
    const parts = partsOf(pin);
    if (!AppLockController.isValidPin(pin)) return false;
    if (parts.includes(this.pinHash ?? "") || this.pinParts.includes(digest)) return false;
    this.decoyPinHash = digest;
    this.notifyListeners();
    await Promise.all([
      this.preferences.set(decoyPinHashKey, digest),
      this.preferences.set(decoyPartsKey, parts),
    ]);
    return true;
  }

  async disable(): Promise<void> {
    if (this.isDecoy) return;
    this.tries.forget();
    this.isEnabled = false;
    this.isLocked = false;
    this.pinHash = null;
    this.decoyPinHash = null;
    this.notifyListeners();
    await Promise.all([
      this.preferences.set(enabledKey, false),
      this.preferences.remove(pinHashKey),
      this.removeDecoyPin(),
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

  private async removeDecoyPin(): Promise<void> {
    await Promise.all([this.preferences.remove(decoyPinHashKey), this.preferences.remove(decoyPartsKey)]);
  }
}

/**
 * The digests of all parts of a PIN that could be PINs. The pad opens at the first digits that are one, also after others:
 * when one PIN holds the other, whoever types the longer one may open the program with the shorter.
 */
function partsOf(pin: string): readonly string[] {
  const parts: string[] = [];
  for (let start = 0; start <= pin.length - shortestPin; start++)
    for (let end = start + shortestPin; end <= pin.length; end++)
      parts.push(sha256Hex(pin.slice(start, end)));
  return parts;
}
