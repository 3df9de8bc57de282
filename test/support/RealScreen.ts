import { type ChildProcess, spawn, spawnSync } from "node:child_process";
import { once } from "node:events";
import { expect, vi } from "vitest";
import { findProgram } from "../../host/window/browser.mjs";

const missing = ["Xvfb", "openbox", "xdotool", "xprop"].filter((name) => !findProgram(name));
if (missing.length > 0) console.warn(`\n*** NO REAL WINDOW IS TESTED: ${missing.join(", ")} missing ***\n`);

/** A desktop with windows that a manager keeps, and with a mouse and a keyboard: what no driver of a browser can show. */
export class RealScreen {
  static readonly isMissing = missing.length > 0;

  private constructor(
    readonly display: string,
    private readonly screen: ChildProcess,
    private readonly manager: ChildProcess,
  ) {}

  static async open(): Promise<RealScreen> {
    const options = ["-displayfd", "3", "-screen", "0", "1280x900x24", "-nolisten", "tcp"];
    const screen = spawn("Xvfb", options, { stdio: ["ignore", "ignore", "ignore", "pipe"] });
    const [number] = await once(screen.stdio[3]!, "data");
    const display = `:${String(number).trim()}`;
    const manager = spawn("openbox", { env: { ...process.env, DISPLAY: display }, stdio: "ignore" });
    const opened = new RealScreen(display, screen, manager);
    await vi.waitFor(() => expect(opened.xdotool("get_num_desktops")).not.toBe(""));
    return opened;
  }

  /** Moves the mouse, presses keys, and finds and arranges windows. */
  xdotool(...args: string[]): string {
    const env = { ...process.env, DISPLAY: this.display };
    return spawnSync("xdotool", args, { env, encoding: "utf8" }).stdout.trim();
  }

  /** The manager ends with its screen. */
  async close(): Promise<void> {
    const ended = Promise.all([once(this.manager, "exit"), once(this.screen, "exit")]);
    this.screen.kill();
    await ended;
  }
}
