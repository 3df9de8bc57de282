import { reportError } from "../../base/reportError.ts";
import { PreferenceScope } from "../../platform/PreferenceScope.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { remember } from "../../platform/remember.ts";
import type { TdBindings } from "../TdBindings.ts";
import type { TdRequests } from "../TdRequests.ts";
import { parseSlots, type SlotDirectories } from "./SlotDirectories.ts";

const slotsKey = "kestrum.accountSlots";
const activeKey = "kestrum.activeSlot";
/** The highest number that a slot ever had. None is given twice: late work of the old account would meet the new one. */
const highestKey = "kestrum.highestSlot";

interface SlotEvents {
  /** The slot has a client now, which hasn't said anything yet. */
  opened(clientId: number, slot: number): void;
  /** Another slot was made active, or the first one has a client. */
  activated(): void;
  /** The client was told to close and belongs to no slot any more. */
  forgotten(clientId: number): void;
  /** These texts stood in the preferences of an account that has none any more, or has moved into another slot. */
  preferencesDeleted(texts: readonly string[], hasMoved: boolean): void;
}

/** The accounts side by side: each slot has a TDLib client and a directory of its own; one is active. */
export class AccountSlots {
  activeSlot = 0;
  private slots: readonly number[] = [0];
  private readonly clientBySlot = new Map<number, number>();
  private readonly slotByClient = new Map<number, number>();

  constructor(
    private readonly preferences: Preferences,
    private readonly bindings: TdBindings,
    private readonly requests: TdRequests,
    private readonly directories: SlotDirectories,
    private readonly events: SlotEvents,
  ) {}

  get configured(): readonly number[] {
    return this.slots;
  }

  /** The slots that have a client, with it, in the order in which they were opened. */
  get open(): readonly (readonly [slot: number, clientId: number])[] {
    return [...this.clientBySlot];
  }

  get activeClientId(): number {
    return this.clientBySlot.get(this.activeSlot) ?? 0;
  }

  clientId(slot: number): number | null {
    return this.clientBySlot.get(slot) ?? null;
  }

  slotOf(clientId: number): number | undefined {
    return this.slotByClient.get(clientId);
  }

  /** Opens every stored slot that `check` leaves over. */
  async start(check: (stored: number[]) => Promise<number[]>): Promise<void> {
    const texts = this.preferences.getStringList(slotsKey);
    const stored = texts?.length ? parseSlots(texts) : [0, ...(await this.directories.findOthers())];
    const usable = await check(stored);
    const active = this.preferences.getInt(activeKey);
    const activeSlot = active !== undefined && usable.includes(active) ? active : (usable[0] as number);
    if (usable.length !== stored.length || usable.some((slot, index) => slot !== stored[index])) {
      await this.preferences.set(slotsKey, usable.map(String));
      if (activeSlot !== active) await this.preferences.set(activeKey, activeSlot);
    }
    this.slots = usable;
    this.activeSlot = activeSlot;
    this.sweepPreferences();
    // All clients are known before the first of them can answer.
    for (const slot of usable) this.connect(slot);
    this.events.activated();
    for (const [, clientId] of this.clientBySlot) this.wake(clientId);
  }

  add(): number {
    const slot = this.takeNumber();
    this.openSlot(slot);
    this.persist();
    return slot;
  }

  setActive(slot: number): void {
    if (!this.clientBySlot.has(slot)) return;
    const changed = slot !== this.activeSlot;
    this.activeSlot = slot;
    this.persist();
    if (changed) this.events.activated();
  }

  remove(slot: number): void {
    if (slot === this.activeSlot || !this.slots.includes(slot)) return;
    // Once the slot isn't listed any more, nobody would find its data.
    this.directories.discardLater(slot).catch(reportError);
    this.closeAndForget(slot);
    this.persist();
  }

  replaceActiveWithFreshLogin(): number {
    const old = this.activeSlot;
    const fresh = this.add();
    this.setActive(fresh);
    this.remove(old);
    return fresh;
  }

  deleteData(slot: number): Promise<void> {
    if (this.slots.includes(slot)) return Promise.reject(new Error(`Account slot ${slot} is still in use`));
    return this.directories.clear(slot);
  }

  /**
   * Makes a signed-in slot: `prepare` fills its empty directory, `complete` brings the new client to a
   * usable state. The slot becomes active and is stored only then; after a failure nothing is left of it.
   */
  async create<T>(
    prepare: (slot: number) => Promise<void>,
    complete: (slot: number, clientId: number) => Promise<T>,
  ): Promise<{ slot: number; result: T }> {
    const slot = this.takeNumber();
    try {
      await this.directories.clear(slot);
      await this.directories.discardLater(slot);
      await prepare(slot);
      const result = await complete(slot, this.openSlot(slot));
      this.setActive(slot);
      // Only now: a program that ends on the way has either the whole account or nothing of it.
      this.directories.keep(slot).catch(reportError);
      return { slot, result };
    } catch (error) {
      this.closeAndForget(slot);
      await this.directories.clear(slot).catch(reportError);
      throw error;
    }
  }

  /** What the program remembers for the slot's account. */
  preferencesOf(slot: number): PreferenceScope {
    return new PreferenceScope(this.preferences, `account.${slot}.`, this.events.preferencesDeleted);
  }

  /** The same person has a session in another slot now. */
  movePreferences(from: number, to: number): void {
    this.preferencesOf(from).moveTo(this.preferencesOf(to));
  }

  private takeNumber(): number {
    const slot = Math.max(this.preferences.getInt(highestKey) ?? 0, ...this.slots) + 1;
    remember(this.preferences, highestKey, slot);
    return slot;
  }

  /** A killed program may have left something of accounts that are gone. */
  private sweepPreferences(): void {
    const slots = new Set(this.preferences.keys().map((key) => /^account\.(\d+)\./.exec(key)?.[1]));
    for (const slot of parseSlots([...slots].filter((slot) => slot !== undefined)))
      if (!this.slots.includes(slot)) this.preferencesOf(slot).clear();
  }

  private openSlot(slot: number): number {
    const clientId = this.connect(slot);
    this.slots = [...this.slots, slot];
    this.wake(clientId);
    return clientId;
  }

  private connect(slot: number): number {
    const clientId = this.bindings.createClientId();
    this.clientBySlot.set(slot, clientId);
    this.slotByClient.set(clientId, slot);
    this.directories.use(slot, clientId);
    this.events.opened(clientId, slot);
    return clientId;
  }

  /** A client says nothing, not even that it wants its parameters, before its first request. */
  private wake(clientId: number): void {
    this.requests.send({ "@type": "getOption", name: "version" }, clientId);
  }

  private closeAndForget(slot: number): void {
    this.slots = this.slots.filter((other) => other !== slot);
    const clientId = this.clientBySlot.get(slot);
    if (clientId !== undefined) {
      this.requests.send({ "@type": "close" }, clientId);
      this.clientBySlot.delete(slot);
      this.slotByClient.delete(clientId);
      this.events.forgotten(clientId);
    }
  }

  private persist(): void {
    remember(this.preferences, slotsKey, this.slots.map(String));
    remember(this.preferences, activeKey, this.activeSlot);
  }
}
