import type { PreferenceChanges, PreferenceValue } from "../../protocol/HostServices.ts";

export type { PreferenceValue } from "../../protocol/HostServices.ts";

/**
 * The key-value store of everything the program remembers outside TDLib. Reading is synchronous;
 * a write shows at once to every reader and its promise resolves when the value is safely on disk.
 */
export interface Preferences {
  getBool(key: string): boolean | undefined;
  getInt(key: string): number | undefined;
  /** JSON can't tell 1 from 1.0, so any number is taken. */
  getDouble(key: string): number | undefined;
  getString(key: string): string | undefined;
  getStringList(key: string): readonly string[] | undefined;
  /** The stored value whatever its type. */
  get(key: string): PreferenceValue | undefined;
  containsKey(key: string): boolean;
  keys(): readonly string[];
  set(key: string, value: PreferenceValue): Promise<void>;
  remove(key: string): Promise<void>;
}

/** Takes the values that changed (absent = removed) to where they last. */
type PreferenceWriter = (changes: PreferenceChanges) => Promise<void>;

/** A snapshot in memory over a writer; without one it forgets everything in the end, as tests want it. */
export class SnapshotPreferences implements Preferences {
  private readonly values: Map<string, PreferenceValue>;

  constructor(
    snapshot: Readonly<Record<string, PreferenceValue>> = {},
    private readonly write: PreferenceWriter = async () => {},
  ) {
    this.values = new Map(Object.entries(snapshot));
  }

  getBool(key: string): boolean | undefined {
    const value = this.values.get(key);
    return typeof value === "boolean" ? value : undefined;
  }

  getInt(key: string): number | undefined {
    const value = this.values.get(key);
    return typeof value === "number" && Number.isInteger(value) ? value : undefined;
  }

  getDouble(key: string): number | undefined {
    const value = this.values.get(key);
    return typeof value === "number" ? value : undefined;
  }

  getString(key: string): string | undefined {
    const value = this.values.get(key);
    return typeof value === "string" ? value : undefined;
  }

  getStringList(key: string): readonly string[] | undefined {
    const value = this.values.get(key);
    return Array.isArray(value) ? value : undefined;
  }

  get(key: string): PreferenceValue | undefined {
    return this.values.get(key);
  }

  containsKey(key: string): boolean {
    return this.values.has(key);
  }

  keys(): readonly string[] {
    return [...this.values.keys()];
  }

  set(key: string, value: PreferenceValue): Promise<void> {
    this.values.set(key, value);
    return this.write({ [key]: value });
  }

  remove(key: string): Promise<void> {
    if (!this.values.delete(key)) return Promise.resolve();
    return this.write({ [key]: null });
  }
}
