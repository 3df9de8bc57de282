import { type ChildProcess, spawn, spawnSync } from "node:child_process";
import { once } from "node:events";
import { closeSync, mkdtempSync, openSync, readSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, vi } from "vitest";
import { findProgram } from "../../host/window/browser.mjs";
import { delay } from "../../src/base/timing.ts";
import { endProcess } from "./endProcess.ts";

const missing = ["Xvfb", "openbox", "xdotool", "xprop"].filter((name) => !findProgram(name));
if (missing.length > 0) console.warn(`\n*** NO REAL WINDOW IS TESTED: ${missing.join(", ")} missing ***\n`);

const width = 1280;

/** A desktop with windows that a manager keeps, and with a mouse and a keyboard: what no driver of a browser can show. */
export class RealScreen {
  static readonly isMissing = missing.length > 0;

  private manager: ChildProcess | undefined;

  private constructor(
    readonly display: string,
    /** Holds the file that is the screen's memory. */
    private readonly folder: string,
    private readonly screen: ChildProcess,
  ) {}

  static async open(): Promise<RealScreen> {
    const folder = mkdtempSync(join(tmpdir(), "zelk-screen-"));
    const size = ["-screen", "0", `${width}x900x24`];
    const options = ["-displayfd", "3", ...size, "-fbdir", folder, "-nolisten", "tcp"];
    const screen = spawn("Xvfb", options, { stdio: ["ignore", "ignore", "ignore", "pipe"] });
    const [number] = await once(screen.stdio[3]!, "data");
    const display = `:${String(number).trim()}`;
    const opened = new RealScreen(display, folder, screen);
    await vi.waitFor(() => opened.manage());
    return opened;
  }

  /** The manager may find no screen yet, and ends then. */
  private manage(): void {
    const { manager, display } = this;
    if (!manager || manager.exitCode !== null)
      this.manager = spawn("openbox", { env: { ...process.env, DISPLAY: display }, stdio: "ignore" });
    expect(Number(this.xdotool("get_num_desktops"))).toBeGreaterThan(0);
  }

  /** Moves the mouse, presses keys, and finds and arranges windows. */
  xdotool(...args: string[]): string {
    const env = { ...process.env, DISPLAY: this.display };
    return spawnSync("xdotool", args, { env, encoding: "utf8" }).stdout.trim();
  }

  /** All colors that are seen at a place in so many milliseconds, as numbers. */
  async colorsAt(x: number, y: number, ms: number): Promise<Set<number>> {
    const memory = openSync(join(this.folder, "Xvfb_screen0"), "r");
    const read = (position: number) => {
      const bytes = Buffer.alloc(4);
      readSync(memory, bytes, 0, 4, position);
      return bytes;
    };
    // A header, a table of colors with 12 bytes each, then the pixels.
    const pixels = read(0).readUInt32BE() + read(76).readUInt32BE() * 12;
    const colors = new Set<number>();
    const end = Date.now() + ms;
    // At least once, also when the machine stands still for a moment.
    do {
      colors.add(read(pixels + (y * width + x) * 4).readUIntLE(0, 3));
      await delay(1);
    } while (Date.now() < end);
    closeSync(memory);
    return colors;
  }

  async close(): Promise<void> {
    if (this.manager) await endProcess(this.manager);
    await endProcess(this.screen);
    rmSync(this.folder, { recursive: true });
  }
}
