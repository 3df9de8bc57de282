import type { Preferences } from "./Preferences.ts";
import { readStored } from "./readStored.ts";

/**
 * What a preference with JSON means. It has no memory of its own: an account's preferences may be deleted, or moved
 * here from another session, at any time.
 */
export class StoredValue<T> {
  private text: string | undefined;
  private meaning: T;

  constructor(
    private readonly preferences: Preferences,
    private readonly key: string,
    /** Gets undefined when nothing is stored, and anything that an earlier version wrote. */
    private readonly read: (json: unknown) => T,
    private readonly write: (value: T) => unknown = (value) => value,
  ) {
    this.meaning = read(undefined);
  }

  /** The same object until it changes. */
  get value(): T {
    const text = this.preferences.getString(this.key);
    if (text !== this.text) {
      this.text = text;
      this.meaning = this.read(readStored(this.preferences, this.key));
    }
    return this.meaning;
  }

  /** Resolves when it is safely on the disk. */
  set(value: T): Promise<void> {
    this.text = JSON.stringify(this.write(value));
    this.meaning = value;
    return this.preferences.set(this.key, this.text);
  }
}
