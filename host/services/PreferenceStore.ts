import { readdirSync, readFileSync, rmSync } from "node:fs";
import { basename, dirname, join } from "node:path";
import type { PreferenceChanges, PreferenceValue } from "../../protocol/HostServices.ts";
import { PlainError } from "../PlainError.ts";
import { unfinishedSuffix, writeFileSafely } from "../writeFileSafely.ts";

/** The program's preferences, in one JSON file. Writes that wait for the disk together share one sync. */
export class PreferenceStore {
  private readonly values: Map<string, PreferenceValue>;
  private running: Promise<void> | null = null;
  private next: Promise<void> | null = null;

  constructor(private readonly file: string) {
    removeUnfinished(file);
    this.values = new Map(Object.entries(readValues(file)));
  }

  snapshot(): Record<string, PreferenceValue> {
    return Object.fromEntries(this.values);
  }

  /**
   * Resolves when these changes are safely on the disk. After a failure they stay in memory, as they do
   * in the page, and the next write tries them again.
   */
  write(changes: PreferenceChanges): Promise<void> {
    for (const [key, value] of Object.entries(changes)) {
      if (value === null) this.values.delete(key);
      else this.values.set(key, value);
    }
    // A save that runs already may have read the values before this change.
    this.next ??= this.saveAfter(this.running);
    return this.next;
  }

  /** In all that is stored as JSON. */
  async renamePath(from: string, to: string): Promise<void> {
    const [old = "", now = ""] = [from, to].map((path) => JSON.stringify(path).slice(1, -1));
    const changed = [...this.values].flatMap(([key, value]) =>
      typeof value === "string" && value.includes(old) ? [[key, value.replaceAll(old, () => now)]] : [],
    );
    if (changed.length > 0) await this.write(Object.fromEntries(changed));
  }

  private async saveAfter(earlier: Promise<void> | null): Promise<void> {
    await earlier?.catch(() => {});
    const save = writeFileSafely(this.file, JSON.stringify(Object.fromEntries(this.values)));
    this.running = save;
    this.next = null;
    await save;
  }
}

/** What a write left behind when the program was ended in the middle of it. */
function removeUnfinished(file: string): void {
  for (const name of readdirSync(dirname(file)))
    if (name.startsWith(`${basename(file)}.`) && name.endsWith(unfinishedSuffix))
      rmSync(join(dirname(file), name), { force: true });
}

function readValues(file: string): Record<string, PreferenceValue> {
  let text: string;
  try {
    text = readFileSync(file, "utf8");
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === "ENOENT") return {};
    throw new PlainError(`The settings can't be read: ${(error as Error).message}`);
  }
  const values = parsed(text);
  // Starting with none would forget the accounts.
  if (typeof values !== "object" || values === null || Array.isArray(values))
    throw new PlainError(`The settings file ${file} is damaged. Repair it, or move it away to begin anew.`);
  return values as Record<string, PreferenceValue>;
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
