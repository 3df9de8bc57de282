import { debugLog } from "../base/debugLog.ts";
import { delay } from "../base/timing.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import type { AuthManager, AuthManagerServices } from "./AuthManager.ts";
import { signInRefusalText } from "./authErrors.ts";

const codeAttempts = 20;
const codeIntervalMs = 3_000;

/** The part of sign-in that serves store reviewers; it stays idle for everybody else. */
export class ReviewSignIn {
  /** Of the wait for a code that is under way; another number ends it. */
  private waitNumber = 0;
  fetchingCode = false;
  /** Set while the relay, not Telegram, checks the code. */
  private phone: string | null = null;
  private fillsInCode = false;

  constructor(
    private readonly auth: AuthManager,
    private readonly services: AuthManagerServices,
  ) {}

  get hasPhone(): boolean {
    return this.phone !== null;
  }

  reset(): void {
    this.phone = null;
    this.fillsInCode = false;
    this.fetchingCode = false;
    this.waitNumber += 1;
  }

  /** True when Telegram must not be asked about this number. */
  async takesPhone(phone: string): Promise<boolean> {
    this.reset();
    const { reviewCodes } = this.services;
    this.phone = reviewCodes.isMockSessionPhone(phone) ? phone : null;
    this.fillsInCode = this.phone === null && (await reviewCodes.isReviewPhone(phone));
    return this.phone !== null;
  }

  /** Waits for the relay's code and submits it, as long as the code step is shown. */
  async fillInCode(): Promise<void> {
    if (!this.fillsInCode || this.fetchingCode) return;
    this.fetchingCode = true;
    const number = this.waitNumber;
    const isWanted = () => this.waitNumber === number && this.auth.step.kind === "waitCode";
    this.auth.notifyListeners();
    try {
      for (let attempt = 0; attempt < codeAttempts; attempt++) {
        const code = await this.services.reviewCodes.fetchCode();
        if (!isWanted()) break;
        if (code !== null) {
          await this.auth.submitCode(code);
          break;
        }
        await delay(codeIntervalMs);
        if (!isWanted()) break;
      }
    } catch (error) {
      debugLog(`Review login code relay failed: ${error}`);
    } finally {
      if (this.waitNumber === number) {
        this.fetchingCode = false;
        this.auth.notifyListeners();
      }
    }
  }

  /** Gives the code to the relay and signs in with the session that it answers. */
  async exchangeCode(code: string): Promise<void> {
    const phone = this.phone!;
    const { auth, services } = this;
    const sequence = auth.beginAction();
    try {
      const session = await services.reviewCodes.fetchSessionString(code, phone);
      if (!auth.isCurrent(sequence)) return;
      if (session === null) {
        auth.endAction(AppStrings.t("authInvalidVerificationCode"));
        return;
      }
      const slot = await services.backups.restoreSessionString(session);
      if (!auth.isCurrent(sequence)) return;
      await this.renewSession(slot, () => auth.isCurrent(sequence));
      if (!auth.isCurrent(sequence)) return;
      this.reset();
      await auth.reloadAuthState();
    } catch (error) {
      if (!auth.isCurrent(sequence)) return;
      debugLog(`Review session relay failed: ${error}`);
      auth.endAction(signInRefusalText(error));
    }
  }

  /** Gives this device a session of its own; the imported one serves on when that fails. */
  private async renewSession(slot: number, isCurrent: () => boolean): Promise<void> {
    try {
      const fresh = await this.services.client.createFreshSessionFromSlot(slot);
      if (!isCurrent()) return;
      if (fresh.requiresInteractiveLogin || fresh.slot === slot) return;
      this.services.client.removeSlot(slot);
      await this.services.client.deleteSlotData(slot);
    } catch (error) {
      debugLog(`Review fresh session mint failed: ${error}`);
    }
  }
}
