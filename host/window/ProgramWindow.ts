import type { ChildProcess } from "node:child_process";
import { once } from "node:events";
import { setTimeout as delay } from "node:timers/promises";
import { PlainError } from "../PlainError.ts";
import { checkDisplay, findBrowser } from "./browser.mjs";
import { isProfileInUse } from "./isProfileInUse.ts";
import { openWindow } from "./openWindow.ts";
import { prepareProfile } from "./prepareProfile.ts";

/** How long a window may take to show its page. */
const graceMs = 3000;
/** The same for a browser that has other windows: on a busy machine its new one comes late. */
const handoverMs = 30_000;
/** How long a page may take to load itself anew. */
const reloadMs = 500;

/** Much more than what a browser says as it fails to start. */
const keptLetters = 20_000;

/** The program's window, drawn by a browser that the host starts and ends. */
export class ProgramWindow {
  private child: ChildProcess | null = null;
  private hasEnded = false;
  private complaints = "";
  private profile = "";

  private constructor(
    private readonly browser: string,
    private readonly isOffline: boolean,
  ) {}

  /** Fails when no window can be opened here, before anything else has started. */
  static prepare(isOffline: boolean): ProgramWindow {
    checkDisplay();
    return new ProgramWindow(findBrowser(), isOffline);
  }

  async open(address: string, profile: string): Promise<void> {
    this.profile = profile;
    await prepareProfile(profile, address);
    this.child = openWindow(this.browser, address, profile, {
      isOffline: this.isOffline,
      complaints: "pipe",
    });
    this.child.once("exit", () => {
      this.hasEnded = true;
    });
    this.child.once("error", ({ message }) => {
      this.hasEnded = true;
      this.complaints = message;
    });
    this.child.stderr?.setEncoding("utf8").on("data", (text) => {
      this.complaints = (this.complaints + text).slice(-keptLetters);
    });
  }

  /** For a start that only brings up a window of a host that runs already. */
  async openAndLeave(address: string, profile: string): Promise<void> {
    await prepareProfile(profile, address);
    openWindow(this.browser, address, profile, { isOffline: this.isOffline }).unref();
  }

  /**
   * Resolves when the browser has gone and no page uses the program. The browser alone doesn't tell: when
   * one of an earlier run still lives, the new one hands the address to it and ends at once.
   */
  async untilUnused(isInUse: () => boolean): Promise<void> {
    let wasUsed = false;
    let unusedSince = performance.now();
    while (!this.hasEnded || performance.now() - unusedSince < (await this.patienceMs(wasUsed))) {
      await delay(250);
      if (isInUse()) wasUsed = true;
      if (isInUse() || !this.hasEnded) unusedSince = performance.now();
    }
    if (wasUsed) return;
    const reason = reasonIn(this.complaints);
    throw new PlainError(
      `The browser ended without showing the program: ${this.browser}${reason && `\nIt says: ${reason}`}`,
    );
  }

  /** For pages to come, when the browser that was started has ended. */
  private async patienceMs(wasUsed: boolean): Promise<number> {
    const hasOtherBrowser = await isProfileInUse(this.profile);
    if (wasUsed) return hasOtherBrowser ? graceMs : reloadMs;
    return hasOtherBrowser ? handoverMs : graceMs;
  }

  async close(): Promise<void> {
    if (!this.child || this.hasEnded) return;
    const ended = once(this.child, "exit");
    this.child.kill();
    await Promise.race([ended, delay(graceMs)]);
  }
}

/**
 * Its last words. A browser puts the time and place before each, and a list of addresses after the worst. Its helpers only
 * complain that it is gone.
 */
function reasonIn(complaints: string): string {
  const faults = [...complaints.matchAll(/:(?:ERROR|FATAL):(?!dbus|content\/zygote)\S+ (.+)/g)].map(
    ([, words]) => words,
  );
  const lines = faults.length > 0 ? faults : complaints.trim().split("\n");
  return lines.slice(-2).join(" ");
}
