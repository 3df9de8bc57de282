import { type ChildProcess, spawn, spawnSync } from "node:child_process";
import { fileURLToPath } from "node:url";
import type { TdLibrary } from "../../protocol/TdLibrary.ts";

/** What a test needs of the library or of the simulator. */
export type TalkingLibrary = Pick<TdLibrary, "createClientId" | "send" | "onReceive" | "close">;

/**
 * Why the library can't be run without a network here, or null. With one it would show Telegram the
 * tests' invented keys, so then it must not run at all.
 */
export function findIsolationProblem(): string | null {
  const attempt = spawnSync("unshare", ["-rn", "true"], { encoding: "utf8" });
  if (attempt.status === 0) return null;
  return `no network namespace can be made: ${attempt.error?.message ?? attempt.stderr.trim()}`;
}

/** The real library in a process without a way to the outside. */
export class IsolatedLibrary implements TalkingLibrary {
  private readonly child: ChildProcess;
  private readonly ended: Promise<void>;
  private readonly early: { clientId: number; request: string }[] = [];
  private isReady = false;
  private lastClientId = 0;
  private listener: ((text: string) => void) | null = null;
  private errors = "";

  constructor(onDeath: (error: Error) => void) {
    const script = fileURLToPath(new URL("./libraryChild.mjs", import.meta.url));
    this.child = spawn(
      "unshare",
      ["-rn", "sh", "-c", 'ip link set lo up; exec "$0" "$1"', process.execPath, script],
      { stdio: ["ignore", "ignore", "pipe", "ipc"] },
    );
    this.child.stderr?.on("data", (text) => {
      this.errors = (this.errors + text).slice(-4000);
    });
    this.child.on("message", (text: string) => {
      if (text === "") this.begin();
      else this.listener?.(text);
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
    if (this.isReady) this.child.send({ clientId, request }, () => {});
    else this.early.push({ clientId, request });
  }

  onReceive(listener: (text: string) => void): void {
    this.listener = listener;
  }

  async close(): Promise<void> {
    if (this.child.connected) this.child.disconnect();
    await this.ended;
  }

  private begin(): void {
    this.isReady = true;
    for (const message of this.early) this.child.send(message, () => {});
  }
}
