import koffi, { type KoffiFunc, type LibraryHandle } from "koffi";
import type { SessionStrings } from "../../protocol/TdLibrary.ts";

type Entry<T extends (...args: never[]) => unknown> = KoffiFunc<T>;

/**
 * The native library: its entry points as plain calls that take and return text, copied on the way in
 * and out. Receiving blocks, so a thread of its own does it (`receiveWorker.mjs`).
 */
export class TdBindings implements SessionStrings {
  private readonly createEntry: Entry<() => number>;
  private readonly sendEntry: Entry<(clientId: number, request: string) => void>;
  private readonly executeEntry: Entry<(request: string) => string | null>;
  private readonly exportEntry: Entry<
    (path: string, apiId: number, reserved: number, userId: number) => string | null
  > | null;
  private readonly importEntry: Entry<(sessionString: string, path: string) => number> | null;
  private readonly lastErrorEntry: Entry<() => string | null> | null;

  private constructor(library: LibraryHandle) {
    this.createEntry = library.func("int32_t td_create_client_id()");
    this.sendEntry = library.func("void td_send(int32_t, str)");
    this.executeEntry = library.func("str td_execute(str)");
    // Only special builds of the library have these, under either name.
    this.exportEntry = lookupFirstAvailable(library, "export_session_string", "str", [
      "str",
      "int32_t",
      "int32_t",
      "int64_t",
    ]);
    this.importEntry = lookupFirstAvailable(library, "import_session_string", "int32_t", ["str", "str"]);
    this.lastErrorEntry = lookupFirstAvailable(library, "last_error", "str", []);
  }

  /** Fails with the loader's own error when the file or a required entry point is missing. */
  static open(libraryFile: string): TdBindings {
    return new TdBindings(koffi.load(libraryFile));
  }

  get hasSessionStrings(): boolean {
    return this.exportEntry !== null && this.importEntry !== null && this.lastErrorEntry !== null;
  }

  createClientId(): number {
    return this.createEntry();
  }

  send(clientId: number, request: string): void {
    this.sendEntry(clientId, request);
  }

  execute(request: string): string | null {
    return this.executeEntry(request);
  }

  exportSessionString(binlogPath: string, apiId: number, userId: number): string {
    if (!this.exportEntry) throw new Error("TDLib session string export is unavailable");
    const text = this.exportEntry(binlogPath, apiId, 0, userId);
    if (text === null) throw new Error(this.lastError ?? "Unknown TDLib session string export error");
    return text;
  }

  importSessionString(sessionString: string, binlogPath: string): void {
    if (!this.importEntry) throw new Error("TDLib session string import is unavailable");
    const status = this.importEntry(sessionString, binlogPath);
    if (status !== 0) throw new Error(this.lastError ?? "Unknown TDLib session string import error");
  }

  private get lastError(): string | null {
    return this.lastErrorEntry?.() ?? null;
  }
}

function lookupFirstAvailable(
  library: LibraryHandle,
  name: string,
  result: string,
  parameters: string[],
): ReturnType<LibraryHandle["func"]> | null {
  for (const prefix of ["td_zelk_", "td_tovrel_"]) {
    try {
      return library.func(prefix + name, result, parameters);
    } catch (error) {
      if (!/^Cannot find function/.test((error as Error).message)) throw error;
    }
  }
  return null;
}
