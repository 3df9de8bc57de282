import type { PreferenceChanges, PreferenceValue } from "../../../protocol/HostServices.ts";
import type { DirectoryStorage } from "./DirectoryStorage.ts";

const key = "unsavedPreferences";
/** The preference that names the page which wrote last. It reaches the disk together with what that page wrote. */
const writerKey = "lastWriter";

type Value = PreferenceValue | null;

interface Kept {
  /** The disk is as one of these pages left it. Null is before the first. */
  readonly writers: readonly Value[];
  readonly changes: PreferenceChanges;
  /** When the page began that keeps this. */
  readonly began: number;
}

/**
 * Bridges the moments in which the host can't store preferences: when it is gone, and when the page is ending. The
 * browser keeps what the host hasn't confirmed, and the next page hands it over.
 *
 * By then any part of that may be on the disk. So the next page writes all of it again, which is right wherever the disk
 * has stopped, and nothing if yet another page wrote since: its user saw what was there, and went on from that. Values
 * don't tell: a text that is as it was before may have been written, sent and deleted meanwhile.
 */
export class UnsavedChanges {
  /** The latest values that the host hasn't confirmed, with the number of their write. */
  private readonly unsaved = new Map<string, { readonly value: Value; readonly write: number }>();
  private writes = 0;
  private writers: readonly Value[];
  private readonly left: Kept | null;
  private readonly began: number;
  private mustKeep = false;

  constructor(
    private readonly page: string,
    stored: Readonly<Record<string, PreferenceValue>>,
    private readonly send: (changes: PreferenceChanges) => Promise<void>,
    private readonly storage: Pick<DirectoryStorage, "get" | "set">,
  ) {
    const lastWriter = stored[writerKey] ?? null;
    const kept = storage.get<Kept>(key);
    this.left = kept?.writers.includes(lastWriter) ? kept : null;
    this.writers = [...(this.left?.writers ?? [lastWriter]), page];
    // The clock may have been put back.
    this.began = Math.max(Date.now(), (kept?.began ?? 0) + 1);
  }

  /** What an earlier page left, to be written again. */
  get recovered(): PreferenceChanges {
    return this.left?.changes ?? {};
  }

  /** Fails when the host couldn't store them. It tries again with the next write; if it is gone, the next page does. */
  async write(changes: PreferenceChanges): Promise<void> {
    this.writes += 1;
    const write = this.writes;
    for (const [name, value] of Object.entries(changes)) this.unsaved.set(name, { value, write });
    if (this.mustKeep) this.keep();
    try {
      await this.send({ ...changes, [writerKey]: this.page });
    } catch (error) {
      this.leave();
      throw error;
    }
    this.writers = [this.page];
    // What was sent before is on the disk, too.
    for (const [name, change] of this.unsaved) if (change.write <= write) this.unsaved.delete(name);
    if (this.unsaved.size === 0) this.storage.set(key, null);
  }

  /** The page is ending, or the host: nobody knows what still arrives. */
  leave(): void {
    this.mustKeep = true;
    this.keep();
  }

  private keep(): void {
    // A page that another one took over from may be closed after it.
    const isReplaced = (this.storage.get<Kept>(key)?.began ?? 0) > this.began;
    if (this.unsaved.size === 0 || isReplaced) return;
    const changes = Object.fromEntries([...this.unsaved].map(([name, { value }]) => [name, value]));
    const kept: Kept = { writers: this.writers, changes, began: this.began };
    this.storage.set(key, kept);
  }
}
