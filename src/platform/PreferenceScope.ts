import { type Preferences, type PreferenceValue, SnapshotPreferences } from "./Preferences.ts";
import { remember } from "./remember.ts";

/** The preferences whose keys begin with a prefix, as a store of their own that can end. */
export class PreferenceScope implements Preferences {
  private hasEnded = false;

  constructor(
    private readonly whole: Preferences,
    private readonly prefix: string,
    /** Hears which texts were deleted, and whether their owner goes on in another scope. */
    private readonly onForgotten: (texts: readonly string[], hasMoved: boolean) => void = () => {},
  ) {}

  /** One that forgets everything with the page. */
  static inMemory(): PreferenceScope {
    return new PreferenceScope(new SnapshotPreferences(), "");
  }

  get saved(): Promise<void> {
    return this.whole.saved;
  }

  getBool(key: string): boolean | undefined {
    return this.whole.getBool(this.prefix + key);
  }

  getInt(key: string): number | undefined {
    return this.whole.getInt(this.prefix + key);
  }

  getDouble(key: string): number | undefined {
    return this.whole.getDouble(this.prefix + key);
  }

  getString(key: string): string | undefined {
    return this.whole.getString(this.prefix + key);
  }

  getStringList(key: string): readonly string[] | undefined {
    return this.whole.getStringList(this.prefix + key);
  }

  get(key: string): PreferenceValue | undefined {
    return this.whole.get(this.prefix + key);
  }

  containsKey(key: string): boolean {
    return this.whole.containsKey(this.prefix + key);
  }

  keys(): readonly string[] {
    const own = this.whole.keys().filter((key) => key.startsWith(this.prefix));
    return own.map((key) => key.slice(this.prefix.length));
  }

  set(key: string, value: PreferenceValue): Promise<void> {
    return this.hasEnded ? Promise.resolve() : this.whole.set(this.prefix + key, value);
  }

  remove(key: string): Promise<void> {
    return this.whole.remove(this.prefix + key);
  }

  /** Gives everything to another scope, which keeps what it has already. */
  moveTo(other: PreferenceScope): void {
    for (const key of this.keys()) if (!other.containsKey(key)) remember(other, key, this.get(key));
    this.forget(true);
  }

  clear(): void {
    this.forget(false);
  }

  /** Deletes everything. What is written afterwards, by work that was still under way, is dropped. */
  end(): void {
    this.hasEnded = true;
    this.clear();
  }

  private forget(hasMoved: boolean): void {
    const keys = this.keys();
    const texts = keys.flatMap((key) => this.getString(key) ?? []);
    for (const key of keys) remember(this, key, undefined);
    if (texts.length > 0) this.onForgotten(texts, hasMoved);
  }
}
