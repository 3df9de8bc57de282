import type { ChildProcess } from "node:child_process";
import { once } from "node:events";
import { chmodSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { vi } from "vitest";
import { WebSocket } from "ws";
import { findBrowser } from "../../host/window/browser.mjs";
import { openWindow } from "../../host/window/openWindow.ts";
import { prepareProfile } from "../../host/window/prepareProfile.ts";
import { endProcess } from "../support/endProcess.ts";
import { leaveOutBlur } from "../support/openBrowser.ts";
import type { RealScreen } from "../support/RealScreen.ts";

interface Answer {
  readonly id?: number;
  readonly result?: { readonly result: { readonly value?: unknown }; readonly exceptionDetails?: unknown };
  readonly error?: unknown;
}

/**
 * A window of the program's browser as its users have it. The usual driver tells each page that it always has the
 * keyboard. This one only asks the page now and then; all else is done with the screen's mouse and keys.
 */
export class RealWindow {
  private asked = 0;
  private readonly waiting = new Map<number | undefined, (answer: Answer) => void>();

  private constructor(
    readonly screen: RealScreen,
    /** By which the screen's tools know it. */
    readonly id: string,
    private readonly folder: string,
    private readonly browser: ChildProcess,
    private readonly socket: WebSocket,
  ) {
    socket.on("message", (text) => {
      const answer: Answer = JSON.parse(String(text));
      this.waiting.get(answer.id)?.(answer);
      this.waiting.delete(answer.id);
    });
  }

  /** Opens it with the keyboard in it. Any address will do for a window of another program. */
  static async open(screen: RealScreen, address: string): Promise<RealWindow> {
    const folder = mkdtempSync(join(tmpdir(), "zelk-window-"));
    const profile = join(folder, "profile");
    const browser = join(folder, "browser");
    const setting = `export DISPLAY=${screen.display} HOME="${folder}"`;
    writeFileSync(
      browser,
      `#!/bin/sh\n${setting}\nexec "${findBrowser()}" "$@" --remote-debugging-port=0 --use-fake-device-for-media-stream\n`,
    );
    chmodSync(browser, 0o700);
    await prepareProfile(profile, address);
    allowQuestions(join(profile, "Default/Preferences"));
    const before = windowsOn(screen);
    const child = openWindow(browser, address, profile);
    const port = await vi.waitFor(
      () => /^\d+/.exec(readFileSync(join(profile, "DevToolsActivePort"), "utf8"))![0],
    );
    const target = await vi.waitFor(async () => {
      const targets = await (await fetch(`http://127.0.0.1:${port}/json/list`)).json();
      return found<Record<string, string>>(
        targets.find(({ type }: Record<string, string>) => type === "page"),
      );
    });
    const socket = new WebSocket(target.webSocketDebuggerUrl!);
    await once(socket, "open");
    const id = await vi.waitFor(() => found(windowsOn(screen).find((window) => !before.includes(window))));
    const window = new RealWindow(screen, id, folder, child, socket);
    await vi.waitFor(() => window.ask(`(${leaveOutBlur})()`));
    await window.activate();
    return window;
  }

  /** As somebody does who clicks its name in a list of windows. */
  async activate(): Promise<void> {
    await vi.waitFor(async () => {
      this.screen.xdotool("windowactivate", "--sync", this.id);
      found((await this.ask<boolean>("document.hasFocus()")) || undefined);
    });
  }

  /** The value of an expression in the page, which may open windows if it counts as a click. */
  async ask<T>(expression: string, userGesture = false): Promise<T> {
    const params = { expression, userGesture, awaitPromise: true, returnByValue: true };
    const { result, error } = await this.send("Runtime.evaluate", params);
    if (!result || result.exceptionDetails)
      throw new Error(`${expression}: ${JSON.stringify(error ?? result?.exceptionDetails)}`);
    return result.result.value as T;
  }

  /** Gives the page a processor that is so many times slower. */
  async slowDown(rate: number): Promise<void> {
    await this.send("Emulation.setCPUThrottlingRate", { rate });
  }

  private send(method: string, params: object): Promise<Answer> {
    const id = ++this.asked;
    this.socket.send(JSON.stringify({ id, method, params }));
    return new Promise((resolve) => this.waiting.set(id, resolve));
  }

  async close(): Promise<void> {
    this.socket.close();
    await endProcess(this.browser);
    // Its helpers write on for a moment.
    await vi.waitFor(() => rmSync(this.folder, { recursive: true, force: true }), 10_000);
  }
}

/** The program's own window has no developer tools, and what asks the page here is one. */
function allowQuestions(file: string): void {
  const { devtools, ...settings } = JSON.parse(readFileSync(file, "utf8"));
  writeFileSync(file, JSON.stringify(settings));
}

const windowsOn = (screen: RealScreen) =>
  screen.xdotool("search", "--onlyvisible", "--class", "Zelk").split("\n").filter(Boolean);

function found<T>(value: T | undefined): T {
  if (value === undefined) throw new Error("It isn't there yet.");
  return value;
}
