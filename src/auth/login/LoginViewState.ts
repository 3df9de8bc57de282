import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../base/Disposable.ts";
import { plainDigits } from "../../base/plainDigits.ts";
import { reportError } from "../../base/reportError.ts";
import type { Navigator } from "../../navigation/Navigator.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { TdClient } from "../../tdlib/TdClient.ts";
import type { AccountBackupService } from "../AccountBackupService.ts";
import type { AccountStore } from "../AccountStore.ts";
import type { AuthManager } from "../AuthManager.ts";
import type { AuthStep } from "../AuthStep.ts";
import { Country } from "../countries/Country.ts";
import { formatAsYouType } from "../countries/formatAsYouType.ts";
import { ResendCountdown } from "./ResendCountdown.ts";
import { expectedCodeLength } from "./steps/codeEntry.ts";

const qrLinkLimitMs = 15_000;

const phoneEntry: AuthStep = { kind: "waitPhoneNumber" };

/** Steps on the way from a phone number to the account, from which the user may go back to the number. */
const pastPhone: ReadonlySet<AuthStep["kind"]> = new Set([
  "waitCode",
  "waitEmailAddress",
  "waitPassword",
  "waitPremiumPurchase",
  "waitQrCode",
  "waitRegistration",
]);

/** The number as it was typed: trying another way in, or looking at another account, doesn't lose it. */
const phoneEntries = perAccount((_: TdAccount) => ({ text: "+" }));

interface LoginModels {
  readonly client: Pick<TdClient, "activeAccount" | "configuredSlots">;
  readonly auth: AuthManager;
  readonly accounts: AccountStore;
  readonly backups: Pick<AccountBackupService, "listRestorableBackups">;
}

interface Fields {
  readonly phone: string;
  readonly code: string;
  readonly email: string;
  readonly password: string;
  readonly firstName: string;
  readonly lastName: string;
}

/** What the login screen adds to the steps that Telegram knows: its texts, and the ways between steps. */
export class LoginViewState extends ChangeNotifier {
  fields: Fields;
  restorableBackupCount = 0;
  readonly countdown = new ResendCountdown();

  /** The last step that has a view: it stays while the screen fades away. */
  private step: AuthStep = phoneEntry;
  /** Phone entry is shown although Telegram waits for something later. */
  private forcePhone = false;
  private forcePhoneSubmitted = false;
  private networkScreenOpen = false;
  private submittedCode = "";
  private qrLinkTimer: ReturnType<typeof setTimeout> | undefined;
  private readonly connections = new DisposableStore();

  constructor(
    private readonly models: LoginModels,
    private readonly navigator: Navigator,
  ) {
    super();
    const phone = phoneEntries(models.client.activeAccount).text;
    this.fields = { phone, code: "", email: "", password: "", firstName: "", lastName: "" };
  }

  /** Follows the models until it is disposed. */
  connect(): void {
    this.connections.add(this.models.auth.addListener(() => this.sync()));
    this.connections.add(this.countdown);
    this.connections.addCallback(() => clearTimeout(this.qrLinkTimer));
    void this.loadBackupCount();
    this.sync();
  }

  override dispose(): void {
    this.connections.dispose();
    super.dispose();
  }

  get shownStep(): AuthStep {
    return this.forcePhone ? phoneEntry : this.step;
  }

  get isPhoneEntryShown(): boolean {
    return this.shownStep.kind === "waitPhoneNumber";
  }

  get isPastPhone(): boolean {
    return !this.forcePhone && pastPhone.has(this.step.kind);
  }

  get canGoBack(): boolean {
    return this.isPastPhone || this.models.client.configuredSlots.length > 1;
  }

  get isAddingAccount(): boolean {
    const { accounts } = this.models;
    return accounts.pendingSlot !== null && accounts.pendingSlot === accounts.activeSlot;
  }

  get otherSlot(): number | undefined {
    const { client, accounts } = this.models;
    return client.configuredSlots.find((slot) => slot !== accounts.activeSlot);
  }

  get phoneDigits(): string {
    return plainDigits(this.fields.phone);
  }

  get country(): Country | null {
    return Country.match(this.phoneDigits);
  }

  set(fields: Partial<Fields>): void {
    this.fields = { ...this.fields, ...fields };
    this.notifyListeners();
  }

  setPhone(text: string): void {
    this.set({ phone: formatAsYouType(text) });
    this.keepPhone();
  }

  /** Puts the country's calling code in the place of the one that stands there. */
  selectCountry(dialCode: string): void {
    const known = this.country;
    const national = known ? this.phoneDigits.slice(known.dialCode.length) : "";
    this.setPhone(`+${dialCode}${national}`);
  }

  /** False when the user chose none. */
  async pickCountry(): Promise<boolean> {
    const country = await this.navigator.push("countryPicker", {}, "dialog");
    if (!country || this.isDisposed) return false;
    this.selectCountry(country.dialCode);
    return true;
  }

  setCode(code: string): void {
    this.set({ code });
    this.submitWholeCode();
  }

  submitPhone(): void {
    this.forcePhoneSubmitted = this.forcePhone;
    void this.models.auth.submitPhone(`+${this.phoneDigits}`);
  }

  requestQrLogin(): void {
    this.forcePhoneSubmitted = this.forcePhone;
    void this.models.auth.requestQrLogin();
  }

  resendCode(): void {
    void this.models.auth.resendCode();
    this.countdown.start();
  }

  showPhoneEntry(): void {
    this.countdown.stop();
    this.forcePhoneSubmitted = false;
    this.forcePhone = this.models.accounts.resetActiveLoginToPhone(this.models.auth);
    this.set({ code: "", password: "" });
    this.keepPhone();
  }

  /** Leaves this login for an account that is signed in. */
  leave(): void {
    const { accounts, auth } = this.models;
    const other = this.otherSlot;
    if (this.isAddingAccount) accounts.cancelAddAccount(auth);
    else if (other !== undefined) accounts.switchTo(other, auth);
    this.forcePhone = false;
    this.notifyListeners();
  }

  openProxySetup(): Promise<void> {
    return this.openNetworkScreen(async () => {
      await this.navigator.push("proxySettings", { fromLogin: true }, "dialog");
    });
  }

  openNetworkRescue(): Promise<void> {
    return this.openNetworkScreen(async () => {
      const isConnected = await this.navigator.push("networkRescue", {}, "dialog");
      if (isConnected) await this.models.auth.retryLastFailedAction();
    });
  }

  async openAccountRestore(): Promise<void> {
    await this.navigator.push("accountBackup", { fromLogin: true }, "dialog");
    if (!this.isDisposed) await this.loadBackupCount();
  }

  async openApiSetup(): Promise<void> {
    const { accounts, auth } = this.models;
    const isNeeded = auth.step.kind === "missingCredentials";
    const isSaved = await this.navigator.push("apiCredentials", { isNeeded }, "dialog");
    if (!isSaved) return;
    if (isNeeded) await auth.retryStart();
    else accounts.restartLogin(auth);
    this.keepPhone();
  }

  private submitWholeCode(): void {
    const { auth } = this.models;
    const code = this.fields.code.trim();
    if (auth.busy || auth.step.kind !== "waitCode") return;
    if (code === "" || code.length !== expectedCodeLength(auth.step.info)) return;
    this.submittedCode = code;
    void auth.submitCode(code);
  }

  /** For the active account, which may be a fresh one that has just taken this one's place. */
  private keepPhone(): void {
    phoneEntries(this.models.client.activeAccount).text = this.fields.phone;
  }

  private async openNetworkScreen(open: () => Promise<void>): Promise<void> {
    if (this.networkScreenOpen) return;
    this.networkScreenOpen = true;
    try {
      await open();
    } finally {
      this.networkScreenOpen = false;
    }
  }

  private async loadBackupCount(): Promise<void> {
    const backups = await this.models.backups.listRestorableBackups().catch(() => []);
    this.restorableBackupCount = backups.length;
    this.notifyListeners();
  }

  /** Sign-in moved on. */
  private sync(): void {
    const { auth } = this.models;
    // A new code step asks for another code than the one before.
    if (auth.step.kind === "waitCode" && auth.step !== this.step) this.fields = { ...this.fields, code: "" };
    if (auth.step.kind.startsWith("wait") || auth.step.kind === "missingCredentials") this.step = auth.step;
    if (auth.step.kind === "closed") this.startOver();
    if (this.forcePhone && !auth.busy) this.syncForcedPhone();
    this.syncQrLinkLimit();
    const waitsForCode = !this.forcePhone && auth.step.kind === "waitCode";
    if (!waitsForCode) this.countdown.stop();
    else if (!this.countdown.isStarted) this.countdown.start();
    // Put right while the wrong one was on its way.
    if (waitsForCode && this.fields.code.trim() !== this.submittedCode) this.submitWholeCode();
    if (auth.consumeProxyGuide()) this.openNetworkRescue().catch(reportError);
    this.notifyListeners();
  }

  /** The account was logged out: a fresh login takes its slot's place, once the news is delivered. */
  private startOver(): void {
    queueMicrotask(() => {
      if (this.isDisposed || this.models.auth.step.kind !== "closed") return;
      this.models.accounts.resetActiveLoginToPhone(this.models.auth);
    });
  }

  private syncForcedPhone(): void {
    const { step, errorText } = this.models.auth;
    const hasMovedOn = this.forcePhoneSubmitted && errorText === null;
    if (step.kind === "waitPhoneNumber" || hasMovedOn) this.forcePhone = false;
    this.forcePhoneSubmitted = false;
  }

  private syncQrLinkLimit(): void {
    const { auth } = this.models;
    const waitsForLink = () => auth.step.kind === "waitQrCode" && auth.step.link === "";
    if (!waitsForLink() || auth.busy) {
      clearTimeout(this.qrLinkTimer);
      this.qrLinkTimer = undefined;
      return;
    }
    this.qrLinkTimer ??= setTimeout(() => {
      if (waitsForLink()) auth.reportQrLinkTimeout();
    }, qrLinkLimitMs);
  }
}
