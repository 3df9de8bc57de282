import { type ChildProcess, spawn, spawnSync } from "node:child_process";
import { fileURLToPath } from "node:url";
import type { TdLibrary } from "../../protocol/TdLibrary.ts";
import type { TelegramServer } from "./telegram/TelegramServer.ts";

/** What a test needs of the library or of the simulator. */
export type TalkingLibrary = Pick<TdLibrary, "createClientId" | "send" | "onReceive">;

/** What the small Telegram is to do. */
export type TelegramEvent =
  | { readonly deliverText: Parameters<TelegramServer["deliverText"]> }
  | { readonly endSessions: true }
  | { readonly cutOff: true };

export type ToChild = { readonly clientId: number; readonly request: string } | TelegramEvent;

/** The beginning, then the library's own texts. */
export type FromChild = { readonly proxyPort: number } | string;

/**
 * Why the library can't be run without a network here, or null. With one it would show Telegram the
 * tests' invented keys, so then it must not run at all.
 */
export function findIsolationProblem(): string | null {
  const attempt = spawnSync("unshare", ["-rn", "ip", "link", "set", "lo", "up"], { encoding: "utf8" });
  if (attempt.status === 0) return null;
  return `no network namespace can be made: ${attempt.error?.message ?? attempt.stderr.trim()}`;
}

/** The real library in a process without a way to the outside, and a small Telegram beside it. */
export class IsolatedLibrary implements TalkingLibrary {
  /** Where the library finds that Telegram: a SOCKS5 proxy on its own machine. */
  readonly proxyPort: Promise<number>;
  private readonly child: ChildProcess;
  private readonly ended: Promise<void>;
  private waiting: ToChild[] | null = [];
  private lastClientId = 0;
  private listener: ((text: string) => void) | null = null;
  private errors = "";

  constructor(onDeath: (error: Error) => void) {
    const script = fileURLToPath(new URL("./runLibraryChild.mjs", import.meta.url));
    this.child = spawn(
      "unshare",
      ["-rn", "sh", "-c", 'ip link set lo up; exec "$0" "$1"', process.execPath, script],
      { stdio: ["ignore", "ignore", "pipe", "ipc"] },
    );
    this.child.stderr?.on("data", (text) => {
      this.errors = (this.errors + text).slice(-4000);
    });
    this.proxyPort = new Promise((resolve) => {
      this.child.on("message", (message: FromChild) => {
        if (typeof message === "string") {
          this.listener?.(message);
          return;
        }
        const waiting = this.waiting ?? [];
        this.waiting = null;
        for (const one of waiting) this.tell(one);
        resolve(message.proxyPort);
      });
    });
    this.ended = new Promise((resolve) => {
      this.child.once("exit", (code, signal) => {
        resolve();
        onDeath(new Error(`The library's process ended (${signal ?? code}): ${this.errors}`));
      });
    });
  }

  createClientId(): number {
    this.lastClientId += 1;
    return this.lastClientId;
  }

  send(clientId: number, request: string): void {
    this.tell({ clientId, request });
  }

  onReceive(listener: (text: string) => void): void {
    this.listener = listener;
  }

  onTelegram(event: TelegramEvent): void {
    this.tell(event);
  }

  async close(): Promise<void> {
    if (this.child.connected) this.child.disconnect();
    // Now and then it doesn't hear of that.
    const patience = setTimeout(() => this.child.kill("SIGKILL"), 2000);
    await this.ended;
    clearTimeout(patience);
  }

  private tell(message: ToChild): void {
    if (this.waiting) this.waiting.push(message);
    else this.child.send(message, () => {});
  }
}
