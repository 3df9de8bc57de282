import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { withTimeout } from "../base/timing.ts";
import type { Preferences } from "../platform/Preferences.ts";
import type { TdFreshSessionResult } from "../tdlib/SessionStrings.ts";
import { TDParse } from "../tdlib/TDParse.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import { TdJson } from "../tdlib/TdJson.ts";
import type { TdFunctionName, TdObject, TdRequest } from "../tdlib/TdObject.ts";
import type { AccountBackupService } from "./AccountBackupService.ts";
import type { AuthManager } from "./AuthManager.ts";

export interface AccountSummary {
  readonly slot: number;
  readonly userId: number;
  readonly name: string;
  readonly phone: string;
  /** Local path of the small profile photo. */
  readonly photoPath: string | null;
  readonly unreadChatCount: number;
  readonly unreadMessageCount: number;
}

export interface AccountStoreServices {
  readonly client: TdClient;
  readonly preferences: Preferences;
  readonly backups: AccountBackupService;
  /** Forgets what was loaded for the account that was active before. */
  readonly resetStores: () => void;
}

const pendingSlotKey = "kestrum.pendingSlot";
const pendingReturnSlotKey = "kestrum.pendingReturnSlot";
const probeLimitMs = 2_000;
const profileLimitMs = 10_000;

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
  private readonly knownUserIds = new Set<number>();
  private refreshNumber = 0;

  constructor(private readonly services: AccountStoreServices) {
    super();
    const { client, preferences } = services;
    this.activeSlot = preferences.getInt("kestrum.activeSlot") ?? 0;
    this.pendingSlot = preferences.getInt(pendingSlotKey) ?? null;
    this.pendingReturnSlot = preferences.getInt(pendingReturnSlotKey) ?? 0;
    client.subscribe().listen((update) => this.handleUpdate(update));
    client.changes.listen(() => this.syncUnreadCounts());
  }

  /** Whose account the user returns to by giving up the one being added. */
  get returnAccountName(): string | null {
    if (this.pendingSlot === null || this.pendingSlot !== this.activeSlot) return null;
    return this.accounts.find((account) => account.slot === this.pendingReturnSlot)?.name ?? null;
  }

  get isReplacingSession(): boolean {
    return this.replacement?.target === this.activeSlot;
  }

  async refresh(): Promise<void> {
    const { client } = this.services;
    this.refreshNumber += 1;
    const number = this.refreshNumber;
    this.activeSlot = client.activeSlot;
    const summaries = await Promise.all(client.configuredSlots.map((slot) => this.summaryOf(slot)));
    if (number !== this.refreshNumber) return;
    this.accounts = summaries.filter((summary) => summary !== null);
    for (const account of this.accounts) this.knownUserIds.add(account.userId);
    if (this.accounts.some((account) => account.slot === this.pendingSlot)) this.setPending(null);
    this.notifyListeners();
  }

  addAccount(auth: AuthManager): void {
    const { client } = this.services;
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
    const others = client.configuredSlots.filter((slot) => slot !== pending);
    const target = others.includes(this.pendingReturnSlot) ? this.pendingReturnSlot : others[0];
    if (target === undefined) this.startFreshLogin(auth);
    else {
      this.activate(target, auth);
      client.removeSlot(pending);
    }
    // Its half-finished sign-in must not wait for the next account that gets this slot.
    void client.deleteSlotData(pending);
    void this.refresh();
  }

  /** Takes the account off this device without logging it out; its backup stays. */
  async removeAccount(slot: number, auth: AuthManager): Promise<void> {
    const { client } = this.services;
    if (!client.configuredSlots.includes(slot)) return;
    if (this.pendingSlot === slot) this.setPending(null);
    const next = client.configuredSlots.find((other) => other !== slot);
    if (next === undefined) this.startFreshLogin(auth);
    else {
      if (slot === this.activeSlot) this.activate(next, auth);
      client.removeSlot(slot);
    }
    await client.deleteSlotData(slot);
    await this.refresh();
  }

  logOutActive(auth: AuthManager): Promise<void> {
    return this.logOutAccount(this.activeSlot, auth);
  }

  async logOutAccount(slot: number, auth: AuthManager): Promise<void> {
    const { client, backups } = this.services;
    const userId = await this.userIdOf(slot);
    const clientId = client.clientId(slot);
    if (clientId == null) return;
    if (slot === this.activeSlot) {
      const next = await this.nextReadySlot(slot);
      if (next !== null) this.activate(next, auth);
    }
    await this.ask({ "@type": "logOut" }, slot, 8_000);
    if (this.pendingSlot === slot) this.setPending(null);
    // The login screen may have replaced the slot already, when it saw the account close.
    if (slot === client.activeSlot) this.startFreshLogin(auth);
    else if (client.configuredSlots.includes(slot)) client.removeSlot(slot);
    await client.deleteSlotData(slot);
    if (userId !== null) await backups.deleteAccountId(String(userId));
    await this.refresh();
  }

  /** The program ended while an account was being added: back to one that works. */
  async recoverPendingAddOnStartup(auth: AuthManager): Promise<void> {
    const { client } = this.services;
    const pending = this.pendingSlot;
    if (pending === null) return;
    await client.whenStarted;
    if (this.pendingSlot !== pending) return;
    if (!client.configuredSlots.includes(pending)) {
      this.setPending(null);
      return;
    }
    if (client.activeSlot !== pending) return;
    if (await this.isReady(pending)) {
      // Sign-in was complete, only the mark was still there.
      this.setPending(null);
      await this.refresh();
      return;
    }
    const returnSlot = this.pendingReturnSlot;
    const canReturn =
      returnSlot !== pending &&
      client.configuredSlots.includes(returnSlot) &&
      (await this.isReady(returnSlot));
    const target = canReturn ? returnSlot : await this.nextReadySlot(pending);
    if (target === null || this.pendingSlot !== pending) return;
    this.setPending(null);
    this.activate(target, auth);
    client.removeSlot(pending);
    await client.deleteSlotData(pending);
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
        return true;
      case "waitPhoneNumber":
        return false;
      default: {
        const old = this.activeSlot;
        const fresh = this.startFreshLogin(auth);
        if (this.pendingSlot === old) this.setPending(fresh);
        void this.services.client.deleteSlotData(old);
        void this.refresh();
        return false;
      }
    }
  }

  /** Gives a restored account a session of its own, so that two devices don't share one. */
  async createFreshSessionFromRestoredSlot(slot: number, auth: AuthManager): Promise<TdFreshSessionResult> {
    const fresh = await this.services.client.createFreshSessionFromSlot(slot);
    this.replacement = { source: slot, target: fresh.slot };
    this.becameActive(fresh.slot, auth);
    if (!fresh.requiresInteractiveLogin) await this.removeReplacedSession();
    await this.refresh();
    return fresh;
  }

  private handleUpdate(update: TdObject): void {
    if (update["@type"] === "updateAuthorizationState") {
      const state = TdJson.obj(update, "authorization_state");
      if (state?.["@type"] !== "authorizationStateReady") return;
      if (this.pendingSlot === this.services.client.activeSlot) this.setPending(null);
      void this.removeReplacedSession();
      void this.refresh();
    } else if (update["@type"] === "updateUser") {
      const userId = TdJson.integer(TdJson.obj(update, "user") ?? {}, "id");
      if (userId !== undefined && this.knownUserIds.has(userId)) void this.refresh();
    }
  }

  private syncUnreadCounts(): void {
    const { client } = this.services;
    const synced = this.accounts.map((account) => {
      const { chatCount, messageCount } = client.unreadCountsForSlot(account.slot);
      return chatCount === account.unreadChatCount && messageCount === account.unreadMessageCount
        ? account
        : { ...account, unreadChatCount: chatCount, unreadMessageCount: messageCount };
    });
    if (synced.every((account, index) => account === this.accounts[index])) return;
    this.accounts = synced;
    this.notifyListeners();
  }

  private activate(slot: number, auth: AuthManager): void {
    this.services.client.setActive(slot);
    this.becameActive(slot, auth);
  }

  private startFreshLogin(auth: AuthManager): number {
    const slot = this.services.client.replaceActiveWithFreshLoginSlot();
    this.becameActive(slot, auth);
    return slot;
  }

  private becameActive(slot: number, auth: AuthManager): void {
    this.services.resetStores();
    this.activeSlot = slot;
    this.notifyListeners();
    void auth.reloadAuthState();
  }

  private setPending(slot: number | null): void {
    const { preferences } = this.services;
    this.pendingSlot = slot;
    if (slot === null) {
      void preferences.remove(pendingSlotKey);
      void preferences.remove(pendingReturnSlotKey);
    } else {
      void preferences.set(pendingSlotKey, slot);
      void preferences.set(pendingReturnSlotKey, this.pendingReturnSlot);
    }
  }

  private async removeReplacedSession(): Promise<void> {
    const { client } = this.services;
    if (!this.replacement || this.removingReplaced || this.replacement.source === this.activeSlot) return;
    const { source } = this.replacement;
    this.removingReplaced = true;
    try {
      if (client.configuredSlots.includes(source)) {
        client.removeSlot(source);
        await client.deleteSlotData(source);
      }
      this.replacement = null;
    } finally {
      this.removingReplaced = false;
    }
  }

  private async summaryOf(slot: number): Promise<AccountSummary | null> {
    const me = await this.ask({ "@type": "getMe" }, slot, profileLimitMs);
    const userId = me && TdJson.integer(me, "id");
    const name = me && TDParse.userName(me);
    if (!userId || !name) return null;
    const counts = this.services.client.unreadCountsForSlot(slot);
    return {
      slot,
      userId,
      name,
      phone: TDParse.formatPhone(TdJson.str(me, "phone_number") ?? ""),
      photoPath: await this.photoPathOf(me, slot),
      unreadChatCount: counts.chatCount,
      unreadMessageCount: counts.messageCount,
    };
  }

  private async photoPathOf(user: TdObject, slot: number): Promise<string | null> {
    const small = TdJson.obj(TdJson.obj(user, "profile_photo") ?? {}, "small");
    const fileId = small && TdJson.integer(small, "id");
    if (!fileId) return null;
    const file = await this.ask(
      { "@type": "downloadFile", file_id: fileId, priority: 1, offset: 0, limit: 0, synchronous: true },
      slot,
      profileLimitMs,
    );
    return (file && TdJson.str(TdJson.obj(file, "local") ?? {}, "path")) || null;
  }

  private async nextReadySlot(slot: number): Promise<number | null> {
    const slots = this.services.client.configuredSlots;
    const index = slots.indexOf(slot);
    for (const candidate of [...slots.slice(index + 1), ...slots.slice(0, Math.max(index, 0))]) {
      if (await this.isReady(candidate)) return candidate;
    }
    return null;
  }

  private async isReady(slot: number): Promise<boolean> {
    const state = await this.ask({ "@type": "getAuthorizationState" }, slot);
    return (
      state?.["@type"] === "authorizationStateReady" || (await this.ask({ "@type": "getMe" }, slot)) !== null
    );
  }

  private async userIdOf(slot: number): Promise<number | null> {
    const known = this.accounts.find((account) => account.slot === slot);
    if (known) return known.userId;
    const me = await this.ask({ "@type": "getMe" }, slot);
    return (me && TdJson.integer(me, "id")) ?? null;
  }

  /** Null when the slot has no client, TDLib refuses or takes too long. */
  private async ask<K extends TdFunctionName>(
    request: TdRequest<K>,
    slot: number,
    limitMs = probeLimitMs,
  ): Promise<TdObject | null> {
    const { client } = this.services;
    const clientId = client.clientId(slot);
    if (clientId == null) return null;
    return withTimeout(client.queryTo(request, clientId), limitMs).catch(() => null);
  }
}
