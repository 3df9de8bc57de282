import { Broadcast, type BroadcastView } from "../base/Broadcast.ts";
import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { reportError } from "../base/reportError.ts";
import type { Preferences } from "../platform/Preferences.ts";
import { remember } from "../platform/remember.ts";
import type { TdFreshSessionResult } from "../tdlib/session/SessionStrings.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import type { TdUpdate } from "../tdlib/TdUpdate.ts";
import type { AccountBackupService } from "./AccountBackupService.ts";
import type { AuthManager } from "./AuthManager.ts";
import { type AccountSummary, isSignInState, SlotInquiry } from "./SlotInquiry.ts";

export type { AccountSummary } from "./SlotInquiry.ts";

interface AccountStoreServices {
  readonly client: TdClient;
  readonly preferences: Preferences;
  readonly backups: AccountBackupService;
  /** What the account's user wrote and nobody else has. */
  readonly unsentWords: (td: TdAccount) => readonly string[];
}

/** What the user should know of a log-out. */
export type LogOutNews =
  /**
   * Another device or Telegram ended the session of this account. What its user had written is nowhere else. The last one has
   * no name here: it may be somebody else's machine by now.
   */
  | { readonly kind: "endedElsewhere"; readonly name?: string; readonly words: readonly string[] }
  /** Telegram couldn't be told: its side of the session may live on. */
  | { readonly kind: "leftOpen" };

const pendingSlotKey = "kestrum.pendingSlot";
const pendingReturnSlotKey = "kestrum.pendingReturnSlot";
/** Of each account: whom it belonged to, should its session be gone at the next start. */
const nameKey = "ownName";
const idKey = "ownId";

/** The signed-in accounts, and every way to change them. */
export class AccountStore extends ChangeNotifier {
  activeSlot: number;
  /** One for each signed-in slot, in the order of the slots. */
  accounts: readonly AccountSummary[] = [];
  /** The slot of an account that is being added. */
  pendingSlot: number | null;
  /** A restored session, and the fresh one that takes its place once it is signed in. */
  private replacement: { source: number; target: number } | null = null;
  private removingReplaced = false;
  private pendingReturnSlot: number;
  private refreshNumber = 0;
  private readonly inquiry: SlotInquiry;
  /** Clients that are logged out from here. */
  private readonly loggingOut = new Set<number>();
  private readonly logOuts = new Broadcast<LogOutNews>();

  constructor(private readonly services: AccountStoreServices) {
    super();
    const { client, preferences } = services;
    this.inquiry = new SlotInquiry(client);
    this.activeSlot = preferences.getInt("kestrum.activeSlot") ?? 0;
    this.pendingSlot = preferences.getInt(pendingSlotKey) ?? null;
    this.pendingReturnSlot = preferences.getInt(pendingReturnSlotKey) ?? 0;
    client.subscribe().listen((update) => this.followSignIn(update));
    for (const td of client.openAccounts) this.follow(td);
    client.accountOpened.listen((td) => this.follow(td));
    client.changes.listen(() => {
      this.syncUnreadCounts();
      if (client.activeSlot !== this.activeSlot) void this.refresh();
      else this.notifyListeners();
      void this.removeLoggedOutSlots();
    });
  }

  get logOutNews(): BroadcastView<LogOutNews> {
    return this.logOuts;
  }

  /** Whose account the user returns to by giving up the one being added. */
  get returnAccountName(): string | null {
    if (this.pendingSlot === null || this.pendingSlot !== this.activeSlot) return null;
    return this.accounts.find((account) => account.slot === this.pendingReturnSlot)?.name ?? null;
  }

  /** Why the active account can't be opened; null when nothing is wrong. */
  get openError(): Error | null {
    return this.services.client.openErrorForSlot(this.activeSlot);
  }

  get isReplacingSession(): boolean {
    return this.replacement?.target === this.activeSlot;
  }

  async refresh(): Promise<void> {
    const { client } = this.services;
    this.refreshNumber += 1;
    const number = this.refreshNumber;
    this.activeSlot = client.activeSlot;
    const summaries = await Promise.all(client.configuredSlots.map((slot) => this.inquiry.summaryOf(slot)));
    if (number !== this.refreshNumber) return;
    const photos = new Map(this.accounts.map((account) => [account.userId, account.photoPath]));
    this.accounts = summaries
      .filter((summary) => summary !== null)
      .map((summary) => ({ ...summary, photoPath: photos.get(summary.userId) ?? null }));
    if (this.accounts.some((account) => account.slot === this.pendingSlot)) this.setPending(null);
    this.rememberNames();
    this.notifyListeners();
    await Promise.all(this.accounts.map((account) => this.loadPhoto(account)));
  }

  private rememberNames(): void {
    for (const { slot, clientId, preferences } of this.services.client.openAccounts) {
      const own = this.accounts.find((account) => account.slot === slot);
      if (!own || this.loggingOut.has(clientId)) continue;
      if (own.name !== preferences.getString(nameKey)) remember(preferences, nameKey, own.name);
      if (own.userId !== preferences.getInt(idKey)) remember(preferences, idKey, own.userId);
    }
  }

  private async loadPhoto({ slot, userId }: AccountSummary): Promise<void> {
    const photoPath = await this.inquiry.photoPathOf(slot);
    const isOutdated = (account: AccountSummary) =>
      account.slot === slot && account.userId === userId && account.photoPath !== photoPath;
    if (!this.accounts.some(isOutdated)) return;
    this.accounts = this.accounts.map((account) =>
      isOutdated(account) ? { ...account, photoPath } : account,
    );
    this.notifyListeners();
  }

  addAccount(auth: AuthManager): void {
    const { client } = this.services;
    // Tapped twice.
    if (this.pendingSlot === this.activeSlot) return;
    this.pendingReturnSlot = this.activeSlot;
    const slot = client.addSlot();
    this.setPending(slot);
    this.activate(slot, auth);
    void this.refresh();
  }

  switchTo(slot: number, auth: AuthManager): void {
    if (slot === this.activeSlot) return;
    this.activate(slot, auth);
    void this.refresh();
  }

  cancelAddAccount(auth: AuthManager): void {
    const { client } = this.services;
    const pending = this.pendingSlot;
    if (pending === null) return;
    this.setPending(null);
    this.replacement = null;
    this.giveUp(pending, auth, this.pendingReturnSlot);
    // Its half-finished sign-in must not wait for the next account that gets this slot.
    client.deleteSlotData(pending).catch(reportError);
    void this.refresh();
  }

  /** Takes the account off this device without logging it out; its backup stays. */
  async removeAccount(slot: number, auth: AuthManager): Promise<void> {
    const { client } = this.services;
    if (!client.configuredSlots.includes(slot)) return;
    this.giveUp(slot, auth);
    await client.deleteSlotData(slot);
    await this.refresh();
  }

  /** "destroy" is for a session that Telegram has given up: only what is here has to go. */
  async logOutAccount(slot: number, auth: AuthManager, how: "logOut" | "destroy" = "logOut"): Promise<void> {
    const { client, backups } = this.services;
    const clientId = client.clientId(slot);
    if (clientId === null) return;
    this.loggingOut.add(clientId);
    // At once: whoever waits for an answer goes on with something else.
    const next = this.nextSlot(slot);
    if (slot === this.activeSlot && next !== undefined) this.activate(next, auth);
    // If the program ends on the way, its next start doesn't blame another device.
    const td = client.openAccounts.find((account) => account.clientId === clientId);
    if (td) remember(td.preferences, nameKey, undefined);
    const userId = await this.userIdOf(slot);
    // Before the login screen, which offers what is left.
    if (userId !== null) await backups.deleteAccountId(String(userId));
    const isTold = (await this.inquiry.ask({ "@type": how }, slot, 8_000)) !== null;
    // When the account closed, its slot may have been given up already, and even taken by another.
    if (client.clientId(slot) === clientId) {
      this.giveUp(slot, auth);
      await client.deleteSlotData(slot);
    }
    await this.refresh();
    if (!isTold) this.logOuts.add({ kind: "leftOpen" });
  }

  /** A saved session was signed in, in the slot that is active now. */
  async adoptRestoredAccount(auth: AuthManager): Promise<void> {
    const { client } = this.services;
    this.becameActive(client.activeSlot, auth);
    // The sign-in that it was restored in place of would stay half-made.
    await this.removeUnfinishedLogins(client.configuredSlots);
    await this.refresh();
  }

  /** The program may have ended in the middle of a sign-in: back to an account that works. */
  async recoverPendingAddOnStartup(auth: AuthManager): Promise<void> {
    const { client } = this.services;
    await client.whenStarted;
    const { activeSlot: active, configuredSlots: slots } = client;
    const state = await this.inquiry.openedState(active);
    // Somebody quick may be adding an account by now.
    const isStillThere = () => client.activeSlot === active;
    if (state === "authorizationStateReady" && isStillThere()) this.setPending(null);
    else if (isSignInState(state)) {
      const target = await this.firstSignedIn([this.pendingReturnSlot, ...this.slotsAfter(active)]);
      if (target !== null && isStillThere()) {
        this.setPending(null);
        this.activate(target, auth);
      }
    }
    await this.removeUnfinishedLogins(slots);
    await this.refresh();
  }

  /** True when the login screen shall show phone entry by itself, while TDLib stays where it is. */
  resetActiveLoginToPhone(auth: AuthManager): boolean {
    auth.preparePhoneReentry();
    switch (auth.step.kind) {
      case "waitRegistration":
      case "waitPassword":
      case "waitCode":
      case "waitEmailAddress":
      case "waitPremiumPurchase":
        return true;
      case "waitPhoneNumber":
        return false;
      default:
        this.restartLogin(auth);
        return false;
    }
  }

  /** Puts a fresh login into the place of the active one. */
  restartLogin(auth: AuthManager): void {
    const old = this.activeSlot;
    const fresh = this.startFreshLogin(auth);
    if (this.pendingSlot === old) this.setPending(fresh);
    this.services.client.deleteSlotData(old).catch(reportError);
    void this.refresh();
  }

  /** Gives a restored account a session of its own, so that two devices don't share one. */
  async createFreshSessionFromRestoredSlot(slot: number, auth: AuthManager): Promise<TdFreshSessionResult> {
    const fresh = await this.services.client.createFreshSessionFromSlot(slot);
    this.replacement = { source: slot, target: fresh.slot };
    if (fresh.requiresInteractiveLogin) {
      // The user can still give it up, and a new start returns to the session that works.
      this.pendingReturnSlot = slot;
      this.setPending(fresh.slot);
    }
    this.becameActive(fresh.slot, auth);
    if (!fresh.requiresInteractiveLogin) await this.removeReplacedSession();
    await this.refresh();
    return fresh;
  }

  /** Nobody can get back to a sign-in that isn't the active one. */
  private async removeUnfinishedLogins(slots: readonly number[]): Promise<void> {
    const { client } = this.services;
    const unfinished = await Promise.all(
      slots.map(
        async (slot) => slot !== client.activeSlot && isSignInState(await this.inquiry.openedState(slot)),
      ),
    );
    for (const [index, slot] of slots.entries()) {
      if (!unfinished[index] || slot === client.activeSlot || !client.configuredSlots.includes(slot))
        continue;
      if (this.pendingSlot === slot) this.setPending(null);
      client.removeSlot(slot);
      await client.deleteSlotData(slot);
    }
  }

  /** Another device may log an account out while a different one is active. */
  private async removeLoggedOutSlots(): Promise<void> {
    const { client } = this.services;
    const gone = client.configuredSlots.filter(
      (slot) => slot !== client.activeSlot && client.hasLoggedOut(slot),
    );
    if (gone.length === 0) return;
    for (const slot of gone) client.removeSlot(slot);
    await Promise.all(gone.map((slot) => client.deleteSlotData(slot)));
    await this.refresh();
  }

  private followSignIn(update: TdUpdate): void {
    if (update["@type"] !== "updateAuthorizationState") return;
    if (update.authorization_state["@type"] !== "authorizationStateReady") return;
    if (this.pendingSlot === this.services.client.activeSlot) this.setPending(null);
    void this.removeReplacedSession();
    void this.refresh();
  }

  /** Much happens to an account on other devices, also while it isn't the active one. */
  private follow(td: TdAccount): void {
    let lost: (LogOutNews & { kind: "endedElsewhere" }) | undefined;
    td.updates.listen((update) => {
      const own = this.accounts.find(({ slot }) => slot === td.slot);
      if (update["@type"] === "updateUser" && own?.userId === update.user.id) void this.refresh();
      const isLoggingOut =
        update["@type"] === "updateAuthorizationState" &&
        update.authorization_state["@type"] === "authorizationStateLoggingOut";
      if (!isLoggingOut || this.loggingOut.has(td.clientId)) return;
      const name = own?.name ?? td.preferences.getString(nameKey);
      if (name !== undefined) lost = { kind: "endedElsewhere", name, words: this.services.unsentWords(td) };
      // Its saved session is over, too, and says whose it was.
      const userId = own?.userId ?? td.preferences.getInt(idKey);
      if (userId !== undefined) this.services.backups.deleteAccountId(String(userId)).catch(reportError);
    });
    // By then another account or the login screen is there.
    td.resources.addCallback(() => {
      this.loggingOut.delete(td.clientId);
      const isAnybodyLeft = this.services.client.openAccounts.some((other) =>
        other.preferences.containsKey(nameKey),
      );
      if (lost) this.logOuts.add({ ...lost, name: isAnybodyLeft ? lost.name : undefined });
    });
  }

  private syncUnreadCounts(): void {
    const { client } = this.services;
    const synced = this.accounts.map((account) => {
      const { chatCount, messageCount } = client.unreadCountsForSlot(account.slot);
      return chatCount === account.unreadChatCount && messageCount === account.unreadMessageCount
        ? account
        : { ...account, unreadChatCount: chatCount, unreadMessageCount: messageCount };
    });
    if (synced.some((account, index) => account !== this.accounts[index])) this.accounts = synced;
  }

  private activate(slot: number, auth: AuthManager): void {
    this.activeSlot = slot;
    this.services.client.setActive(slot);
    this.becameActive(slot, auth);
  }

  /** Closes the slot. Whoever is there goes on in another account, or signs in anew. */
  private giveUp(slot: number, auth: AuthManager, preferred?: number): void {
    if (this.pendingSlot === slot) this.setPending(null);
    if (slot === this.activeSlot) {
      const next = this.nextSlot(slot, preferred);
      if (next === undefined) this.startFreshLogin(auth);
      else this.activate(next, auth);
    }
    this.services.client.removeSlot(slot);
  }

  /** Where somebody goes on who leaves this one. An account that can't be opened now is better than none. */
  private nextSlot(slot: number, preferred?: number): number | undefined {
    const { client } = this.services;
    const isLeaving = (other: number) => this.loggingOut.has(client.clientId(other) ?? 0);
    const others = this.slotsAfter(slot).filter((other) => other !== this.pendingSlot && !isLeaving(other));
    if (preferred !== undefined && others.includes(preferred)) return preferred;
    return others.find((other) => this.accounts.some((account) => account.slot === other)) ?? others[0];
  }

  private startFreshLogin(auth: AuthManager): number {
    const slot = this.services.client.replaceActiveWithFreshLoginSlot();
    this.becameActive(slot, auth);
    return slot;
  }

  private becameActive(slot: number, auth: AuthManager): void {
    this.activeSlot = slot;
    this.notifyListeners();
    void auth.reloadAuthState();
  }

  private setPending(slot: number | null): void {
    const { preferences } = this.services;
    this.pendingSlot = slot;
    remember(preferences, pendingSlotKey, slot ?? undefined);
    remember(preferences, pendingReturnSlotKey, slot === null ? undefined : this.pendingReturnSlot);
  }

  private async removeReplacedSession(): Promise<void> {
    const { client } = this.services;
    if (!this.replacement || this.removingReplaced || this.replacement.source === this.activeSlot) return;
    const { source, target } = this.replacement;
    this.removingReplaced = true;
    try {
      // On the way somebody else may have signed in.
      const [old, fresh] = await Promise.all([this.userIdOf(source), this.userIdOf(target)]);
      if (old !== null && old === fresh && client.configuredSlots.includes(source)) {
        client.movePreferences(source, target);
        client.removeSlot(source);
        await client.deleteSlotData(source);
      }
      this.replacement = null;
    } finally {
      this.removingReplaced = false;
    }
  }

  private async firstSignedIn(candidates: readonly number[]): Promise<number | null> {
    for (const candidate of candidates) {
      if ((await this.inquiry.openedState(candidate)) === "authorizationStateReady") return candidate;
    }
    return null;
  }

  /** All others, beginning with the one after it. */
  private slotsAfter(slot: number): readonly number[] {
    const slots = this.services.client.configuredSlots;
    const index = slots.indexOf(slot);
    return [...slots.slice(index + 1), ...slots.slice(0, Math.max(index, 0))];
  }

  private async userIdOf(slot: number): Promise<number | null> {
    const known = this.accounts.find((account) => account.slot === slot);
    return known?.userId ?? this.inquiry.userIdOf(slot);
  }
}
