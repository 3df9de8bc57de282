import { type ChildProcess, spawn } from "node:child_process";
import { join } from "node:path";
import type { TdLibrary } from "../../protocol/TdLibrary.ts";
import { Deferred } from "../../src/base/Deferred.ts";
import { OwnNetwork } from "../telegram/line/OwnNetwork.ts";
import { TelegramLine } from "../telegram/line/TelegramLine.ts";

/** What a test needs of the library or of the simulator. */
export type TalkingLibrary = Pick<TdLibrary, "createClientId" | "send" | "onReceive">;

export interface ToChild {
  readonly clientId: number;
  readonly request: string;
}

/** The real library in a process without a way to the outside. */
export class IsolatedLibrary implements TalkingLibrary {
  /** Resolves when the process has loaded the library. */
  readonly ready: Promise<void>;
  private readonly loading = new Deferred<void>();
  private readonly child: Promise<ChildProcess>;
  private lastClientId = 0;
  private listener: ((text: string) => void) | null = null;
  private errors = "";

  constructor(
    private readonly onDeath: (error: Error) => void,
    /** All that it finds there, behind a proxy at `OwnNetwork.proxyPort`. */
    readonly line = new TelegramLine(),
  ) {
    this.ready = this.loading.promise;
    this.child = this.start();
  }

  createClientId(): number {
    this.lastClientId += 1;
    return this.lastClientId;
  }

  send(clientId: number, request: string): void {
    const message: ToChild = { clientId, request };
    void Promise.all([this.child, this.ready]).then(([child]) => child.send(message, () => {}));
  }

  onReceive(listener: (text: string) => void): void {
    this.listener = listener;
  }

  async close(): Promise<void> {
    const child = await this.child;
    if (child.exitCode !== null || child.signalCode !== null) return;
    const ended = new Promise((resolve) => child.once("exit", resolve));
    if (child.connected) child.disconnect();
    // Now and then it doesn't hear of that.
    const patience = setTimeout(() => child.kill("SIGKILL"), 2000);
    await ended;
    clearTimeout(patience);
  }

  private async start(): Promise<ChildProcess> {
    const network = await OwnNetwork.open(this.line);
    const script = join(import.meta.dirname, "runLibraryChild.mjs");
    const [command = "", ...rest] = network.wrap([process.execPath, script]);
    const child = spawn(command, rest, { stdio: ["ignore", "ignore", "pipe", "ipc"] });
    child.stderr?.on("data", (text) => {
      this.errors = (this.errors + text).slice(-4000);
    });
    // It begins with an empty text.
    child.on("message", (text: string) => {
      if (text) this.listener?.(text);
      else this.loading.resolve();
    });
    child.once("exit", (code, signal) => {
      network.close();
      this.line.close();
      this.onDeath(new Error(`The library's process ended (${signal ?? code}): ${this.errors}`));
    });
    return child;
  }
}
