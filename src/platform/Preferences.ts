import type { PreferenceChanges, PreferenceValue } from "../../protocol/HostServices.ts";

export type { PreferenceValue } from "../../protocol/HostServices.ts";

/**
 * The key-value store of everything the program remembers outside TDLib. Reading is synchronous;
 * a write shows at once to every reader and its promise resolves when the value is safely on disk.
 */
export interface Preferences {
  /**
   * Resolves when everything is safely on disk that changed so far or does in the present step; or when the page is
   * ending, which keeps it elsewhere.
   */
  readonly saved: Promise<void>;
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
  private readonly values = new Map<string, PreferenceValue>();
  /** What has changed since the program last let go. */
  private step:
    | { readonly changes: Record<string, PreferenceValue | null>; readonly saved: Promise<void> }
    | undefined;
  private lastWrite = Promise.resolve();

  constructor(
    snapshot: Readonly<PreferenceChanges> = {},
    private readonly write: PreferenceWriter = async () => {},
    /** Resolves when the page is ending. */
    private readonly leaving = new Promise<void>(() => {}),
  ) {
    for (const [key, value] of Object.entries(snapshot)) if (value !== null) this.values.set(key, value);
  }

  get saved(): Promise<void> {
    return Promise.resolve().then(() => Promise.race([this.lastWrite, this.leaving]));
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
    return Array.isArray(value) && value.every((one) => typeof one === "string") ? value : undefined;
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
    return this.change(key, value);
  }

  remove(key: string): Promise<void> {
    if (!this.values.delete(key)) return Promise.resolve();
    return this.change(key, null);
  }

  /**
   * What changes in one step is on the disk together or not at all: a sent text leaves its draft for the outbox, and a
   * machine that stops in between would have it nowhere.
   */
  private change(key: string, value: PreferenceValue | null): Promise<void> {
    if (!this.step) {
      const changes = {};
      const saved = Promise.resolve().then(() => {
        this.step = undefined;
        return this.write(changes);
      });
      this.step = { changes, saved };
      this.lastWrite = saved;
    }
    this.step.changes[key] = value;
    return this.step.saved;
  }
}
