import { Worker } from "node:worker_threads";
import { getTdjson } from "prebuilt-tdlib";
import type { SessionStrings, TdLibrary } from "../../protocol/TdLibrary.ts";
import * as fileSessionStrings from "./sessionStrings.ts";
import { TdBindings } from "./TdBindings.ts";

/** TDLib itself: this thread sends, a worker thread receives. */
export class NativeTdLibrary implements TdLibrary {
  readonly sessionStrings: SessionStrings;
  private readonly bindings: TdBindings;
  private worker: Worker | null = null;

  constructor(private readonly libraryFile = getTdjson()) {
    this.bindings = TdBindings.open(libraryFile);
    // By default the library logs whole requests, passwords included.
    this.bindings.execute('{"@type":"setLogVerbosityLevel","new_verbosity_level":1}');
    this.sessionStrings = this.bindings.hasSessionStrings ? this.bindings : fileSessionStrings;
  }

  createClientId(): number {
    return this.bindings.createClientId();
  }

  send(clientId: number, request: string): void {
    this.bindings.send(clientId, request);
  }

  execute(request: string): string | null {
    return this.bindings.execute(request);
  }

  onReceive(listener: (text: string) => void): void {
    this.worker = new Worker(new URL("./receiveWorker.mjs", import.meta.url), {
      name: "TDLibReceive",
      workerData: { libraryFile: this.libraryFile },
    });
    this.worker.on("message", listener);
    // Without the thread nothing arrives any more: better to end than to be silent.
    this.worker.on("error", (error) => {
      throw error;
    });
  }

  close(): void {
    void this.worker?.terminate();
  }
}
