import type { PreferenceChanges } from "../../../protocol/HostServices.ts";
import { sameData } from "../../base/sameData.ts";

const key = "unsavedPreferences";

type Value = PreferenceChanges[string];
type Kept = Readonly<Record<string, { readonly before: Value; readonly after: Value }>>;

/**
 * Bridges the moments in which the host can't store preferences: when it is gone, and when the page is ending. The
 * browser keeps what the host hasn't confirmed, and the next page hands it over.
 */
export class UnsavedChanges {
  /** The latest change of each preference that the host hasn't confirmed. */
  private readonly unsaved = new Map<string, PreferenceChanges>();
  private isHostOutOfReach = false;

  constructor(
    /** As they are on the disk. */
    private readonly stored: Record<string, Value>,
    private readonly send: (changes: PreferenceChanges) => Promise<void>,
    private readonly storage: Storage,
  ) {}

  /** What an earlier page left. Where the disk has something else by now, that is newer. */
  recover(): PreferenceChanges {
    const kept: Kept = JSON.parse(this.storage.getItem(key) ?? "{}");
    const isValid = ([name, { before }]: [string, Kept[string]]) => sameData(this.onDisk(name), before);
    return Object.fromEntries(
      Object.entries(kept)
        .filter(isValid)
        .map(([name, { after }]) => [name, after]),
    );
  }

  /** Fails when the host couldn't store them: the next write tries them again, or the next page. */
  async write(news: PreferenceChanges): Promise<void> {
    const changes = this.isHostOutOfReach ? { ...this.latest, ...news } : news;
    for (const name of Object.keys(changes)) this.unsaved.set(name, changes);
    if (this.isHostOutOfReach) this.keep();
    try {
      await this.send(changes);
    } catch (error) {
      this.isHostOutOfReach = true;
      this.keep();
      throw error;
    }
    for (const [name, value] of Object.entries(changes)) {
      this.stored[name] = value;
      if (this.unsaved.get(name) === changes) this.unsaved.delete(name);
    }
    if (this.unsaved.size === 0) this.storage.removeItem(key);
  }

  /** The page is ending: nobody knows what still arrives. */
  leave(): void {
    this.isHostOutOfReach = true;
    this.keep();
  }

  private get latest(): PreferenceChanges {
    return Object.fromEntries([...this.unsaved].map(([name, changes]) => [name, changes[name]!]));
  }

  private keep(): void {
    const kept: Kept = Object.fromEntries(
      Object.entries(this.latest).map(([name, after]) => [name, { before: this.onDisk(name), after }]),
    );
    if (this.unsaved.size > 0) this.storage.setItem(key, JSON.stringify(kept));
  }

  private onDisk(name: string): Value {
    return this.stored[name] ?? null;
  }
}
