import { demoPrefix } from "../../../protocol/demoPrefix.ts";

/**
 * The browser's storage belongs to the host's port, and another data directory may be behind that tomorrow. So each has
 * values of its own, by the name with which the page's address ends.
 */
export class DirectoryStorage {
  /** For every later page. What a demo keeps ends with its tab: nobody would ever read it again. */
  static readonly lasting = new DirectoryStorage((directory) =>
    directory.startsWith(demoPrefix) ? sessionStorage : localStorage,
  );
  /** For what this tab loads next. */
  static readonly ofTab = new DirectoryStorage(() => sessionStorage);

  private constructor(private readonly storageFor: (directory: string) => Storage) {}

  get<T>(key: string): T | null {
    const { storage, name } = this.find(key);
    return JSON.parse(storage.getItem(name) ?? "null");
  }

  /** Null forgets it. */
  set(key: string, value: unknown): void {
    const { storage, name } = this.find(key);
    if (value === null) storage.removeItem(name);
    else storage.setItem(name, JSON.stringify(value));
  }

  private find(key: string): { storage: Storage; name: string } {
    const directory = location.pathname.split("/").at(-2) ?? "";
    return { storage: this.storageFor(directory), name: `${directory}.${key}` };
  }
}
