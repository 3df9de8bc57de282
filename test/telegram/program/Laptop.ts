import { execFileSync, spawnSync } from "node:child_process";
import { closeSync, mkdtempSync, openSync, rmSync, writeSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { delay } from "../../../src/base/timing.ts";
import { OwnBrowser } from "../../support/OwnBrowser.ts";
import type { Telegram } from "../Telegram.ts";
import { TelegramProgram } from "./TelegramProgram.ts";

/**
 * A program on a machine that sleeps when its lid is closed: host, library and browser stand still together, the line is
 * dead, and when they go on their clocks say what those of a real machine do.
 */
export class Laptop {
  /** It takes a C compiler to change a clock for the library and the browser. */
  static readonly isMissing = spawnSync("cc", ["--version"]).status !== 0;

  readonly program: TelegramProgram;
  private readonly browser: OwnBrowser;
  private readonly folder = mkdtempSync(join(tmpdir(), "zelk-laptop-"));
  private readonly clockFile = join(this.folder, "clock");
  private readonly clock = openSync(this.clockFile, "w");
  private readonly machineTime = Date.now;
  private asleep = 0;

  constructor(private readonly telegram: Telegram) {
    const library = join(this.folder, "clock.so");
    const source = join(import.meta.dirname, "laptopClock.c");
    execFileSync("cc", ["-shared", "-fPIC", "-O2", "-o", library, source, "-ldl"]);
    this.setClocks(0);
    const environment = { LD_PRELOAD: library, LAPTOP_CLOCK: this.clockFile };
    this.browser = new OwnBrowser(environment);
    this.program = new TelegramProgram(telegram, this.browser, environment);
  }

  /** Somebody closes it for so many seconds. Its clock may be ahead afterwards, or behind when that is below 0. */
  async sleep(seconds: number, meanwhile: () => void, ahead = 0): Promise<void> {
    const processes = [this.program.pid, this.browser.pid].flatMap(withChildren);
    for (const pid of processes) process.kill(pid, "SIGSTOP");
    const night = this.telegram.line.breakDown({ isSilent: true });
    this.asleep += seconds;
    this.setClocks(ahead);
    // Telegram's goes on.
    Date.now = () => this.machineTime.call(Date) + this.asleep * 1000;
    meanwhile();
    // What was on its way is lost.
    await delay(300);
    night.end();
    for (const pid of processes) process.kill(pid, "SIGCONT");
  }

  async dispose(): Promise<void> {
    await this.program.stop();
    Date.now = this.machineTime;
    closeSync(this.clock);
    rmSync(this.folder, { recursive: true, force: true });
  }

  private setClocks(ahead: number): void {
    // All of its programs have this file in their memory, and none may see it empty.
    writeSync(this.clock, new BigInt64Array([BigInt(this.asleep), BigInt(ahead)]), 0, 16, 0);
  }
}

function withChildren(pid: number): number[] {
  const { stdout } = spawnSync("pgrep", ["-P", String(pid)], { encoding: "utf8" });
  return [pid, ...stdout.split("\n").filter(Boolean).map(Number).flatMap(withChildren)];
}
