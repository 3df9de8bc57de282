import { type ChildProcess, execFileSync, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createInterface } from "node:readline";
import type { OwnNetwork } from "../telegram/line/OwnNetwork.ts";

const start = join(import.meta.dirname, "../../scripts/start.mjs");
const slowDisk = join(import.meta.dirname, "slowDisk.mjs");

export interface HostRun {
  /** Opens the program, once. */
  readonly address: string;
  readonly data: string;
  readonly process: ChildProcess;
  /** What it wrote to its error output so far. */
  readonly errors: () => string;
  /** Ends it politely and removes its data. At the end of a test file that happens by itself. */
  readonly stop: () => Promise<void>;
}

export interface HostRunOptions {
  /** Options of the simulator; null runs the real library. */
  readonly simulator?: Readonly<Record<string, unknown>> | null;
  /** As without the option "--port"; any free port otherwise. */
  readonly takesUsualPort?: boolean;
  /** A directory that outlives the run. */
  readonly data?: string;
  /** Where it runs, in place of the machine's own. */
  readonly network?: OwnNetwork;
  readonly environment?: Readonly<Record<string, string>>;
  /** So many milliseconds more it takes until something is safely on the disk. */
  readonly diskMs?: number;
  /** What the user has chosen before. */
  readonly preferences?: Readonly<Record<string, unknown>>;
}

const running = new Set<HostRun["stop"]>();

export async function stopHosts(): Promise<void> {
  await Promise.all([...running].map((stop) => stop()));
}

/** The program as `npm start -- --no-window` runs it, in a data directory of its own. */
export async function runHost(options: HostRunOptions = {}): Promise<HostRun> {
  const { simulator = {} } = options;
  const data = options.data ?? mkdtempSync(join(tmpdir(), "zelk-test-"));
  if (options.preferences) writeFileSync(join(data, "preferences.json"), JSON.stringify(options.preferences));
  const args = ["--no-window", "--data", data];
  if (!options.takesUsualPort) args.push("--port", String(options.network?.port ?? 0));
  if (simulator) args.push("--simulator", JSON.stringify(simulator));
  const plain = [process.execPath, start, ...args];
  const [command = "", ...rest] = options.network?.wrap(plain) ?? plain;
  const disk = options.diskMs && { NODE_OPTIONS: `--import=${slowDisk}`, DISK_MS: String(options.diskMs) };
  const child = spawn(command, rest, {
    env: { ...process.env, ...options.environment, ...disk },
  });
  let errors = "";
  child.stderr.on("data", (text) => {
    errors += text;
  });
  const ended = once(child, "exit");
  const stop = async () => {
    running.delete(stop);
    child.kill();
    await ended;
    if (!options.data) rmSync(data, { recursive: true, force: true, maxRetries: 5 });
  };
  running.add(stop);
  const address = await Promise.race([addressFrom(child), ended.then(() => null)]);
  if (!address) throw new Error(`The host ended at once: ${errors}`);
  return { address, data, process: child, errors: () => errors, stop };
}

/** The process in which the host runs the library for its page. */
export function libraryProcess(host: HostRun): number {
  // It may run other programs, too.
  const itsLibraries = ["-P", String(host.process.pid), "-f", "libraryProcess"];
  const found = execFileSync("pgrep", itsLibraries, { encoding: "utf8" });
  return Number(found.trim().split("\n").at(-1));
}

async function addressFrom(child: ChildProcess): Promise<string | null> {
  for await (const line of createInterface({ input: child.stdout! })) {
    const address = /http:\S+/.exec(line)?.[0];
    if (address) {
      // Whatever else it says must not fill the pipe.
      child.stdout!.resume();
      return address;
    }
  }
  return null;
}
