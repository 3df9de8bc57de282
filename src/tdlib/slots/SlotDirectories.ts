import type { Platform } from "../../platform/Platform.ts";

/** Slots whose data is to go, as decimal texts: what a killed program couldn't finish, the next start does. */
const unfinishedKey = "kestrum.slotsToClear";

/**
 * Where each account slot keeps its TDLib data. Data is deleted only after the client that used it
 * closed: TDLib would otherwise write files back, or refuse the next client for its lock.
 */
export class SlotDirectories {
  /** The client that uses each slot's directory. */
  private readonly clients = new Map<number, number>();

  constructor(
    private readonly platform: Platform,
    private readonly whenClosed: (clientId: number) => Promise<void>,
  ) {}

  /** Slot 0's directory holds those of all others. */
  database(slot: number): string {
    const root = `${this.platform.files.applicationSupportDirectory}/tdlib`;
    return slot === 0 ? root : `${root}/account-${slot}`;
  }

  files(slot: number): string {
    return `${this.database(slot)}/files`;
  }

  databaseFile(slot: number): string {
    return `${this.database(slot)}/td.binlog`;
  }

  /** Slots beside the first that have a directory. Without preferences, nothing else tells of their accounts. */
  async findOthers(): Promise<number[]> {
    const entries = await this.platform.files.list(this.database(0));
    return parseSlots(entries.flatMap(({ name }) => /^account-(\d+)$/.exec(name)?.[1] ?? []));
  }

  use(slot: number, clientId: number): void {
    this.clients.set(slot, clientId);
  }

  /** Deletes the slot's data, once its client closed. */
  async clear(slot: number): Promise<void> {
    const user = this.clients.get(slot);
    await this.discardLater(slot);
    if (user !== undefined) await this.whenClosed(user);
    await this.deleteData(slot);
    await this.keep(slot);
  }

  /** The next start deletes the slot's data, should this run end before it does so or calls `keep`. */
  discardLater(slot: number): Promise<void> {
    return this.saveUnfinished((slots) => slots.add(slot));
  }

  keep(slot: number): Promise<void> {
    return this.saveUnfinished((slots) => slots.delete(slot));
  }

  /** Deletes what an earlier run was asked to delete and couldn't. */
  async finishClearing(): Promise<void> {
    for (const slot of this.unfinished()) await this.clear(slot);
  }

  private async deleteData(slot: number): Promise<void> {
    const { files } = this.platform;
    const directory = this.database(slot);
    if (slot !== 0) return files.delete(directory);
    for (const { name } of await files.list(directory)) {
      if (!name.startsWith("account-")) await files.delete(`${directory}/${name}`);
    }
  }

  private unfinished(): Set<number> {
    return new Set(parseSlots(this.platform.preferences.getStringList(unfinishedKey)));
  }

  private saveUnfinished(change: (slots: Set<number>) => void): Promise<void> {
    const slots = this.unfinished();
    change(slots);
    if (slots.size === 0) return this.platform.preferences.remove(unfinishedKey);
    return this.platform.preferences.set(unfinishedKey, [...slots].map(String));
  }
}

/** Slot numbers from their stored form; what is no slot number is left out. */
export function parseSlots(texts: readonly string[] = []): number[] {
  return [...new Set(texts.filter((text) => /^\d{1,9}$/.test(text)).map(Number))];
}
