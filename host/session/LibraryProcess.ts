import { type ChildProcess, fork } from "node:child_process";
import { closeSync, openSync, renameSync } from "node:fs";
import { statfs } from "node:fs/promises";
import type { IncomingMessage } from "node:http";
import type { Socket } from "node:net";
import { fileURLToPath } from "node:url";
import type { DataDirectory } from "../DataDirectory.ts";
import { PlainError } from "../PlainError.ts";
import type {
  FromLibraryProcess,
  LibraryProcessOptions,
  SocketUpgrade,
  ToLibraryProcess,
} from "../tdlib/processMessages.ts";

/** Beyond the time that the process gives its own clients to close. */
const endLimitMs = 7000;
const leastRoom = 1024 * 1024;

/** The process in which TDLib runs, as the host sees it. */
export class LibraryProcess {
  /** Fails when the library can't be used at all. */
  readonly ready: Promise<{ hasSessionStrings: boolean }>;
  /** Resolves when the process is gone, whatever ended it. */
  readonly ended: Promise<void>;
  private readonly child: ChildProcess;
  private readonly folder: string;
  private killTimer: NodeJS.Timeout | undefined;

  constructor(data: DataDirectory, simulator?: LibraryProcessOptions["simulator"]) {
    this.folder = data.support;
    const options: LibraryProcessOptions = {
      support: data.support,
      lockFile: data.libraryLock,
      simulator,
    };
    const log = openSync(data.libraryLog, "w", 0o600);
    this.child = fork(
      fileURLToPath(new URL("./libraryProcess.mjs", import.meta.url)),
      [JSON.stringify(options)],
      // A process group of its own: Ctrl+C in the terminal must not cut the library off.
      { stdio: ["ignore", log, log, "ipc"], detached: true, execArgv: [] },
    );
    closeSync(log);
    this.ended = new Promise((resolve) => {
      this.child.once("exit", (code) => {
        if (code !== 0) keepCrashLog(data);
        resolve();
      });
      this.child.once("error", () => resolve());
    });
    void this.ended.then(() => clearTimeout(this.killTimer));
    this.ready = new Promise((resolve, reject) => {
      this.child.once("message", (message: FromLibraryProcess) => {
        if ("ready" in message) resolve(message.ready);
        else reject(new PlainError(`Telegram's library can't be used: ${message.failed}`));
      });
      void this.ended.then(() =>
        reject(new PlainError(`Telegram's library stopped at its start. See ${data.libraryCrashLog}`)),
      );
    });
    // Whoever asks for it later still sees the failure.
    this.ready.catch(() => {});
  }

  /** Whether the disk has room for the accounts: the library stops when it can't write. */
  async hasRoom(): Promise<boolean> {
    const disk = await statfs(this.folder).catch(() => null);
    return disk === null || disk.bavail * disk.bsize > leastRoom;
  }

  /** Hands the page's socket over: from here on the two talk without the host. */
  attach(request: IncomingMessage, socket: Socket, head: Buffer): void {
    const attach: SocketUpgrade = {
      method: request.method,
      headers: request.headers,
      head: head.toString("base64"),
    };
    this.send({ socket: true }, socket);
    // Until the process has the socket, what the page sends would still come here and be lost. Node holds this
    // message back until then, and the page sends nothing before it has the answer.
    this.send({ attach });
  }

  /** Closes the accounts' databases, and with them the process. */
  end(): Promise<void> {
    if (!this.killTimer) {
      this.send({ end: true });
      this.killTimer = setTimeout(() => this.child.kill("SIGKILL"), endLimitMs);
    }
    return this.ended;
  }

  private send(message: ToLibraryProcess, socket?: Socket): void {
    if (this.child.connected) this.child.send(message, socket, () => {});
  }
}

function keepCrashLog(data: DataDirectory): void {
  try {
    renameSync(data.libraryLog, data.libraryCrashLog);
    console.error(`Telegram's library crashed. What it said last is in ${data.libraryCrashLog}`);
  } catch (error) {
    console.error("Telegram's library crashed, and its log is lost:", error);
  }
}
