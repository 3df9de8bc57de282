import type { AuthorizationState } from "../../protocol/generated/td.ts";
import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { debugLog } from "../base/debugLog.ts";
import { TimeoutError, withTimeout } from "../base/timing.ts";
import type { Preferences } from "../platform/Preferences.ts";
import { ApiCredentialsConfig } from "../tdlib/connection/ApiCredentialsConfig.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import { TdError } from "../tdlib/TdError.ts";
import type { TdAnswer, TdFunctionName, TdRequest } from "../tdlib/TdObject.ts";
import type { AccountBackupService } from "./AccountBackupService.ts";
import type { AuthStep } from "./AuthStep.ts";
import { authErrorText, isCredentialsError, isNetworkError, signInRefusalText } from "./authErrors.ts";
import { authStepOf } from "./authStepOf.ts";
import type { ReviewLoginCodeService } from "./ReviewLoginCodeService.ts";
import { ReviewSignIn } from "./ReviewSignIn.ts";

/** Which failed action the user may repeat once the network works again. */
type AuthActionKind = "phone" | "qr" | "resendCode" | "other";

const actionLimitMs = 20_000;
const reloadLimitMs = 8_000;

export interface AuthManagerServices {
  readonly client: TdClient;
  readonly backups: AccountBackupService;
  readonly reviewCodes: ReviewLoginCodeService;
  readonly preferences: Preferences;
  /** The user's own credentials may be missing when the build brings some. */
  readonly hasBuildCredentials: boolean;
}

/** Drives sign-in of the active account: TDLib's states become steps, the user's input requests. */
export class AuthManager extends ChangeNotifier {
  step: AuthStep = { kind: "initializing" };
  /** Why the last action failed: what Telegram says, or a text. */
  private error: unknown = null;
  busy = false;
  lastErrorIsNetwork = false;
  /** Telegram refuses the API id and hash, so that nobody can sign in with them. */
  lastErrorIsCredentials = false;

  private started = false;
  /** Counts actions and resets: whatever began under an older number is over and changes nothing. */
  private actionSequence = 0;
  private lastFailedActionKind: AuthActionKind | null = null;
  private proxyGuidePending = false;
  private lastPhone: string | null = null;
  private readonly review: ReviewSignIn;

  constructor(private readonly services: AuthManagerServices) {
    super();
    this.review = new ReviewSignIn(this, services);
  }

  /** Null when nothing failed. Of a wait it says how long it still is, and is empty once that is over. */
  get errorText(): string | null {
    const { error } = this;
    return error === null || typeof error === "string" ? error : authErrorText(error);
  }

  /** The seconds until Telegram takes another attempt. */
  get waitLeft(): number {
    return this.error instanceof TdError ? this.error.waitLeft : 0;
  }

  /** The code step is filled in by itself at this moment. */
  get fetchingReviewCode(): boolean {
    return this.review.fetchingCode;
  }

  async start(): Promise<void> {
    if (this.started) return;
    this.started = true;
    const credentials = ApiCredentialsConfig.fromPrefs(this.services.preferences);
    if (!this.services.hasBuildCredentials && !credentials.isUsable) {
      this.setStep({ kind: "missingCredentials" });
      return;
    }
    this.services.client.subscribe().listen((update) => {
      if (update["@type"] === "updateAuthorizationState") this.handleState(update.authorization_state);
    });
    try {
      await this.services.client.start();
    } catch (error) {
      this.endAction(signInRefusalText(error));
      throw error;
    }
  }

  async retryStart(): Promise<void> {
    if (this.step.kind !== "missingCredentials") return;
    this.started = false;
    this.setStep({ kind: "initializing" });
    await this.start();
  }

  async submitPhone(phone: string): Promise<void> {
    const trimmed = phone.trim();
    this.lastPhone = trimmed;
    if (await this.review.takesPhone(trimmed)) {
      this.resetAction();
      this.setStep({ kind: "waitCode", info: { method: "unknown", length: 5, numericOnly: true } });
      return;
    }
    await this.run({ "@type": "setAuthenticationPhoneNumber", phone_number: trimmed }, "phone");
  }

  async submitCode(code: string): Promise<void> {
    const trimmed = code.trim();
    if (this.review.hasPhone) return this.review.exchangeCode(trimmed);
    const byEmail = this.step.kind === "waitCode" && this.step.info.method === "email";
    if (byEmail) {
      await this.run({
        "@type": "checkAuthenticationEmailCode",
        code: { "@type": "emailAddressAuthenticationCode", code: trimmed },
      });
    } else await this.run({ "@type": "checkAuthenticationCode", code: trimmed });
  }

  async submitEmailAddress(address: string): Promise<void> {
    await this.run({ "@type": "setAuthenticationEmailAddress", email_address: address.trim() });
  }

  async submitPassword(password: string): Promise<void> {
    await this.run({ "@type": "checkAuthenticationPassword", password });
  }

  async register(firstName: string, lastName: string): Promise<void> {
    await this.run({ "@type": "registerUser", first_name: firstName, last_name: lastName });
  }

  async requestQrLogin(): Promise<void> {
    if (this.step.kind !== "waitQrCode") {
      await this.run({ "@type": "requestQrCodeAuthentication", other_user_ids: [] }, "qr");
      return;
    }
    // Telegram renews a shown link by itself and refuses to be asked for another: take the latest.
    const state = await this.run({ "@type": "getAuthorizationState" }, "qr");
    if (state) this.handleState(state);
  }

  async resendCode(): Promise<void> {
    if (this.review.hasPhone) return;
    await this.run({ "@type": "resendAuthenticationCode" }, "resendCode");
  }

  /** Reads the state of the account that became active. */
  async reloadAuthState(): Promise<void> {
    const sequence = this.resetAction();
    this.setStep({ kind: "initializing" });
    try {
      const state = await withTimeout(
        this.services.client.query({ "@type": "getAuthorizationState" }),
        reloadLimitMs,
      );
      if (this.isCurrent(sequence)) this.handleState(state);
    } catch (error) {
      if (!this.isCurrent(sequence)) return;
      debugLog(`Auth state reload failed: ${error}`);
      if (this.services.client.hasLoggedOut(this.services.client.activeSlot)) {
        this.setStep({ kind: "closed" });
        return;
      }
      this.services.client.sendParametersForActiveClient();
      this.setStep({ kind: "waitPhoneNumber" });
    }
  }

  /** The user goes back to phone entry: whatever is under way no longer counts. */
  preparePhoneReentry(): void {
    this.review.reset();
    this.resetAction();
    this.notifyListeners();
  }

  reportQrLinkTimeout(): void {
    this.fail(new TimeoutError(), "qr");
  }

  /** True once for each failure that a proxy might cure. */
  consumeProxyGuide(): boolean {
    const pending = this.proxyGuidePending;
    this.proxyGuidePending = false;
    return pending;
  }

  async retryLastFailedAction(): Promise<void> {
    if (this.lastFailedActionKind === "phone" && this.lastPhone) await this.submitPhone(this.lastPhone);
    else if (this.lastFailedActionKind === "qr") await this.requestQrLogin();
    else if (this.lastFailedActionKind === "resendCode") await this.resendCode();
  }

  /** Starts an action: the result is its number, to be compared after every wait. */
  beginAction(): number {
    const sequence = this.resetAction();
    this.busy = true;
    this.notifyListeners();
    return sequence;
  }

  isCurrent(sequence: number): boolean {
    return this.actionSequence === sequence;
  }

  endAction(error: unknown = null): void {
    this.busy = false;
    this.error = error;
    this.notifyListeners();
  }

  /** The reply, unless the action failed or was overtaken. */
  private async run<K extends TdFunctionName>(
    request: TdRequest<K>,
    kind: AuthActionKind = "other",
  ): Promise<TdAnswer<K> | null> {
    const sequence = this.beginAction();
    try {
      const reply = await withTimeout(this.services.client.query(request), actionLimitMs);
      if (!this.isCurrent(sequence)) return null;
      this.endAction();
      return reply;
    } catch (error) {
      if (this.isCurrent(sequence)) this.fail(error, kind);
      return null;
    }
  }

  private fail(error: unknown, kind: AuthActionKind): void {
    this.lastFailedActionKind = kind;
    this.lastErrorIsNetwork = isNetworkError(error);
    this.lastErrorIsCredentials = isCredentialsError(error);
    this.proxyGuidePending = this.lastErrorIsNetwork && kind !== "other";
    this.endAction(error);
  }

  private resetAction(): number {
    this.actionSequence += 1;
    this.busy = false;
    this.clearError();
    return this.actionSequence;
  }

  private clearError(): void {
    this.error = null;
    this.lastFailedActionKind = null;
    this.lastErrorIsNetwork = false;
    this.lastErrorIsCredentials = false;
    this.proxyGuidePending = false;
  }

  private handleState(state: AuthorizationState): void {
    const type = state["@type"];
    debugLog(`🔑 [Zelk] authorizationState → ${type}`);
    // A newer state settles a running action, and a reload that still waits for its answer; the request
    // for parameters is no news to a reload, whose own answer is still to come.
    if (this.busy || type !== "authorizationStateWaitTdlibParameters") this.actionSequence += 1;
    this.busy = false;
    const { client, backups } = this.services;
    if (type === "authorizationStateWaitTdlibParameters") client.sendParametersForActiveClient();
    const step = authStepOf(state);
    // A client that merely closed keeps its account; the login screen would wipe it.
    if (!step || (step.kind === "closed" && !client.hasLoggedOut(client.activeSlot))) {
      this.notifyListeners();
      return;
    }
    // Telegram answered after all.
    if (this.lastErrorIsNetwork || step.kind === "ready") this.clearError();
    this.setStep(step);
    if (step.kind === "waitCode") void this.review.fillInCode();
    if (step.kind === "ready") void backups.backupActiveAccountIfEnabled();
  }

  private setStep(step: AuthStep): void {
    this.step = step;
    this.notifyListeners();
  }
}
