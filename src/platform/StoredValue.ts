import type { Reader } from "../base/Reader.ts";
import type { Preferences } from "./Preferences.ts";
import { putAside } from "./putAside.ts";
import { readStored } from "./readStored.ts";

/**
 * What a preference with JSON means. It has no memory of its own: an account's preferences may be deleted, or moved
 * here from another session, at any time.
 */
export class StoredValue<T> {
  private text: string | undefined;
  private meaning: T;
  /** Another version stored it. */
  private isForeign = false;

  constructor(
    private readonly preferences: Preferences,
    private readonly key: string,
    /** Gets undefined when nothing is stored. Fails for what another version wrote and this one doesn't know. */
    private readonly read: Reader<T>,
    private readonly write: (value: T) => unknown = (value) => value,
  ) {
    this.meaning = read(undefined);
  }

  /** The same object until it changes. */
  get value(): T {
    const text = this.preferences.getString(this.key);
    if (text !== this.text) {
      this.text = text;
      const known = readStored(this.preferences, this.key, (json) => ({ meaning: this.read(json) }));
      this.isForeign = text !== undefined && !known;
      this.meaning = known ? known.meaning : this.read(undefined);
    }
    return this.meaning;
  }

  /** Resolves when it is safely on the disk. */
  set(value: T): Promise<void> {
    if (this.isForeign) putAside(this.preferences, this.key);
    this.isForeign = false;
    this.text = JSON.stringify(this.write(value));
    this.meaning = value;
    return this.preferences.set(this.key, this.text);
  }
}
