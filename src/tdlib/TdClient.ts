import { browserStorage } from "../../protocol/browserStorage.ts";
import type * as td from "../../protocol/generated/td.ts";
import { Broadcast, type BroadcastView } from "../base/Broadcast.ts";
import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { Deferred } from "../base/Deferred.ts";
import { debugLog } from "../base/debugLog.ts";
import { reportError } from "../base/reportError.ts";
import { deleteForgotten } from "../platform/deleteForgotten.ts";
import type { Platform } from "../platform/Platform.ts";
import { remember } from "../platform/remember.ts";
import { emptyAccount } from "./emptyAccount.ts";
import { AuthorizationWatch } from "./session/AuthorizationWatch.ts";
import {
  SessionStrings,
  type TdFreshSessionResult,
  validateSessionString,
} from "./session/SessionStrings.ts";
import { AccountSlots } from "./slots/AccountSlots.ts";
import { ClientParameters } from "./slots/ClientParameters.ts";
import { quarantineSlots } from "./slots/quarantineSlots.ts";
import { SlotDirectories } from "./slots/SlotDirectories.ts";
import { TdAccount } from "./TdAccount.ts";
import type { TdBindings } from "./TdBindings.ts";
import { TdJson } from "./TdJson.ts";
import type { TdAnswer, TdFunctionName, TdRequest } from "./TdObject.ts";
import { TdRequests } from "./TdRequests.ts";
import type { TdUpdate } from "./TdUpdate.ts";
import { noUnread, type TdUnreadCounts, UnreadCounters } from "./UnreadCounters.ts";

/** An update, or the reply to a request; only replies have a tag. */
type Received = TdUpdate & { readonly "@client_id"?: number; readonly "@extra"?: string };

/** The one object through which the whole program talks to TDLib. */
export class TdClient {
  private readonly requests: TdRequests;
  private readonly directories: SlotDirectories;
  private readonly slots: AccountSlots;
  private readonly parameters: ClientParameters;
  private readonly sessions: SessionStrings;

  private readonly updates = new Broadcast<TdUpdate>();
  /** By client id. */
  private readonly accounts = new Map<number, TdAccount>();
  private readonly opened = new Broadcast<TdAccount>();
  /** Has nothing in it and stores nothing. It is shown before any other is open, and to whoever must see none. */
  private readonly noAccount = emptyAccount(this);
  private isHiding = false;
  /** Who hears of one change may make the next, such as removing a logged-out account. */
  private readonly changed = new ChangeNotifier();
  private readonly unread = new UnreadCounters(() => this.changed.notifyListeners());
  private readonly loggingOut = new Set<number>();
  private readonly loggedOut = new Set<number>();

  private starting: Promise<void> | null = null;
  private readonly started = new Deferred<void>();
  private readonly loss = new Deferred<Error>();

  constructor(
    private readonly bindings: TdBindings,
    private readonly platform: Platform,
  ) {
    this.requests = new TdRequests(bindings);
    this.directories = new SlotDirectories(platform, (clientId) => bindings.whenClosed(clientId));
    this.parameters = new ClientParameters(platform, this.requests, this.directories, () =>
      this.changed.notifyListeners(),
    );
    this.slots = new AccountSlots(platform.preferences, bindings, this.requests, this.directories, {
      activated: () => this.changed.notifyListeners(),
      opened: (clientId, slot) => this.open(clientId, slot),
      forgotten: (clientId) => this.forget(clientId),
      preferencesDeleted: (texts, hasMoved) => {
        if (!hasMoved) remember(platform.preferences, browserStorage.hasLeft, true);
        deleteForgotten(texts, platform).catch(reportError);
      },
    });
    const watch = new AuthorizationWatch(this.requests, (clientId) => this.sendParameters(clientId));
    this.sessions = new SessionStrings(
      platform,
      bindings,
      this.requests,
      this.slots,
      this.directories,
      watch,
    );
    void bindings.lost.then((reason) => this.lose(reason));
  }

  /** Opens every account slot. A second call waits for the first. */
  start(): Promise<void> {
    this.starting ??= this.openAll();
    this.starting.then(this.started.resolve, () => {});
    return this.starting;
  }

  /** Resolves when the account slots are known and open. */
  get whenStarted(): Promise<void> {
    return this.started.promise;
  }

  /**
   * Resolves when TDLib can't be reached any more: the program must say so and load itself anew.
   * Requests under way have failed by then, with a `TdLostError`, and so does every later one.
   */
  get lost(): Promise<Error> {
    return this.loss.promise;
  }

  // Requests and updates

  /** Asks the active account; fails with `TdError` when TDLib refuses. No time limit of its own. */
  query<K extends TdFunctionName>(request: TdRequest<K>): Promise<TdAnswer<K>> {
    return this.requests.query(request, this.activeClientId);
  }

  queryTo<K extends TdFunctionName>(request: TdRequest<K>, clientId: number): Promise<TdAnswer<K>> {
    return this.requests.query(request, clientId);
  }

  /** Fire and forget: whatever TDLib answers arrives among the updates. */
  send<K extends TdFunctionName>(request: TdRequest<K>): void {
    this.requests.send(request, this.activeClientId);
  }

  /** Runs one of TDLib's synchronous requests. */
  async execute<K extends TdFunctionName>(request: TdRequest<K>): Promise<TdAnswer<K> | null> {
    const reply = await this.bindings.execute(TdJson.encode(request));
    return reply === null ? null : (TdJson.decode<TdAnswer<K>>(reply) ?? null);
  }

  /** The active account's updates, and the program's own (`emitLocalUpdate`). */
  subscribe(): BroadcastView<TdUpdate> {
    return this.updates;
  }

  /** Every account with a client, the signed-out ones too. */
  get openAccounts(): readonly TdAccount[] {
    return [...this.accounts.values()];
  }

  /** Each account that is opened from now on, before TDLib tells anything of it: it tells most things only once. */
  get accountOpened(): BroadcastView<TdAccount> {
    return this.opened;
  }

  get activeAccount(): TdAccount {
    return this.accounts.get(this.activeClientId) ?? this.noAccount;
  }

  /** What the user sees: the active account, unless accounts are hidden from them. */
  get shownAccount(): TdAccount {
    return this.isHiding ? this.noAccount : this.activeAccount;
  }

  /** Shows an empty account in place of the active one, which goes on unseen. */
  hideAccounts(isHiding: boolean): void {
    if (isHiding === this.isHiding) return;
    this.isHiding = isHiding;
    this.changed.notifyListeners();
  }

  /** Gives the account's followers an update made by the program, as if TDLib had sent it. Never from a listener. */
  tellLocally(update: TdUpdate, clientId = this.activeClientId): void {
    this.unread.ingest(clientId, update);
    // The account's own followers hear of it first.
    this.accounts.get(clientId)?.hear(update);
    if (clientId === this.activeClientId) this.updates.add(update);
  }

  /**
   * Another account is active or shown, an account's unread counts changed, or one couldn't be opened or was logged
   * out.
   */
  get changes(): BroadcastView<void> {
    return { listen: (listener) => this.changed.addListener(listener) };
  }

  /** The active account's "ConnectionState" type, as last reported; null before the first report. */
  connectionState(): td.ConnectionState["@type"] | null {
    return this.activeAccount.connection ?? null;
  }

  unreadCountsForSlot(slot: number): TdUnreadCounts {
    const clientId = this.clientId(slot);
    return clientId === null ? noUnread : this.unread.of(clientId);
  }

  unreadCountsForActiveSlot(): TdUnreadCounts {
    return this.unreadCountsForSlot(this.activeSlot);
  }

  // Account slots

  get activeSlot(): number {
    return this.slots.activeSlot;
  }

  /** 0 before the start. */
  get activeClientId(): number {
    return this.slots.activeClientId;
  }

  get configuredSlots(): readonly number[] {
    return this.slots.configured;
  }

  clientId(slot: number): number | null {
    return this.slots.clientId(slot);
  }

  /** Why TDLib couldn't open the slot's account, such as a full disk; null when nothing is wrong. */
  openErrorForSlot(slot: number): Error | null {
    const clientId = this.clientId(slot);
    return clientId === null ? null : this.parameters.errorOf(clientId);
  }

  /** The slot's account was logged out, here or from another device: its client has ended for good. */
  hasLoggedOut(slot: number): boolean {
    const clientId = this.clientId(slot);
    return clientId !== null && this.loggedOut.has(clientId);
  }

  /** A new, empty slot, which doesn't become active by itself. */
  addSlot(): number {
    return this.slots.add();
  }

  setActive(slot: number): void {
    this.slots.setActive(slot);
  }

  /** Closes a slot that isn't active. Its data stays until `deleteSlotData`. */
  removeSlot(slot: number): void {
    this.slots.remove(slot);
  }

  replaceActiveWithFreshLoginSlot(): number {
    return this.slots.replaceActiveWithFreshLogin();
  }

  /** For somebody whose account moves into another slot. */
  movePreferences(from: number, to: number): void {
    this.slots.movePreferences(from, to);
    for (const { slot, reads } of this.accounts.values()) if (slot === to) reads.reload();
  }

  /** Deletes the data of a removed slot, once TDLib closed it; a killed program does so at its next start. */
  deleteSlotData(slot: number): Promise<void> {
    return this.slots.deleteData(slot);
  }

  /** Needed only after TDLib refused them, for example for a wrong API id. */
  sendParametersForActiveClient(): void {
    this.sendParameters(this.activeClientId).catch(reportError);
  }

  // Sessions

  validateSessionString(sessionString: string, expectedUserId?: number): void {
    validateSessionString(sessionString, expectedUserId);
  }

  sessionFileForSlot(slot: number): string {
    return this.directories.databaseFile(slot);
  }

  exportSessionStringForSlot(slot: number, userId: number): Promise<string> {
    return this.sessions.export(slot, userId);
  }

  restoreSessionSlot(sessionString: string): Promise<number> {
    return this.sessions.restore(sessionString);
  }

  createFreshSessionFromSlot(sourceSlot: number): Promise<TdFreshSessionResult> {
    return this.sessions.createFresh(sourceSlot);
  }

  private async openAll(): Promise<void> {
    await this.execute({ "@type": "setLogVerbosityLevel", new_verbosity_level: 1 });
    this.bindings.receive((text) => this.receive(text));
    await this.slots.start(async (stored) => {
      await this.directories.finishClearing().catch(reportError);
      return quarantineSlots(stored, this.directories, this.platform.files);
    });
  }

  private receive(text: string): void {
    try {
      const object = TdJson.decode<Received>(text);
      if (object) this.route(object);
    } catch (error) {
      reportError(error);
    }
  }

  private route(object: Received): void {
    const clientId = object["@client_id"] ?? -1;
    if (this.requests.settle(object)) return;
    if (this.slots.slotOf(clientId) === undefined) return;
    if (
      object["@type"] === "updateAuthorizationState" &&
      !this.handleAuthorization(object.authorization_state, clientId)
    )
      return;
    for (const update of this.accounts.get(clientId)?.correct(object) ?? [])
      this.tellLocally(update, clientId);
    if (
      object["@type"] !== "updateAuthorizationState" ||
      object.authorization_state["@type"] !== "authorizationStateLoggingOut"
    )
      return;
    this.loggingOut.add(clientId);
    // Who followed it has just had a last look at them.
    this.accounts.get(clientId)?.preferences.end();
  }

  /** False when subscribers must not hear of it. */
  private handleAuthorization(state: td.AuthorizationState, clientId: number): boolean {
    switch (state["@type"]) {
      case "authorizationStateWaitTdlibParameters":
        this.sendParameters(clientId).catch(reportError);
        return true;
      case "authorizationStateWaitPhoneNumber":
        // Nobody is signed in: whoever signs in now finds nothing of a predecessor.
        this.accounts.get(clientId)?.preferences.clear();
        return true;
      case "authorizationStateClosed":
        if (this.loggingOut.has(clientId)) {
          this.loggedOut.add(clientId);
          if (clientId !== this.activeClientId) this.changed.notifyListeners();
          return true;
        }
        // It would be taken for a log-out, and the account's data deleted.
        debugLog(`🔑 [Zelk] client ${clientId} closed without a log-out`);
        this.lose(new Error("Telegram's library closed an account by itself."));
        return false;
      default:
        return true;
    }
  }

  private async sendParameters(clientId: number): Promise<void> {
    const slot = this.slots.slotOf(clientId);
    if (slot === undefined) return;
    await this.parameters.send(clientId, slot);
  }

  private open(clientId: number, slot: number): void {
    const account = new TdAccount(this, clientId, slot, this.slots.preferencesOf(slot));
    this.accounts.set(clientId, account);
    this.opened.add(account);
  }

  private forget(clientId: number): void {
    const account = this.accounts.get(clientId);
    account?.preferences.end();
    account?.dispose();
    this.accounts.delete(clientId);
    this.loggingOut.delete(clientId);
    this.loggedOut.delete(clientId);
    this.parameters.forget(clientId);
    this.unread.forget(clientId);
  }

  private lose(reason: Error): void {
    this.requests.lose(reason);
    this.loss.resolve(reason);
  }
}
