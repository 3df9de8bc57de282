import { execFileSync } from "node:child_process";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, describe, expect, it, vi } from "vitest";
import { delay } from "../../src/base/timing.ts";
import { RealScreen } from "../support/RealScreen.ts";
import type { HostRun } from "../support/runHost.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";
import { patienceFor } from "../telegram/walk/patienceFor.ts";
import { RealWindow } from "./RealWindow.ts";

const pin1234 = "03ac674216f3e15c761ee1a5e255f067953623c8b388b4459e13f978d7c846f4";
const folder = mkdtempSync(join(tmpdir(), "zelk-chosen-"));
const file = join(folder, "waves.gif");
writeFileSync(file, "GIF89a");

describe.skipIf(RealScreen.isMissing)("files chosen in the browser's own dialog", () => {
  let screen: RealScreen;
  let host: HostRun;
  let window: RealWindow;
  let other: RealWindow;

  const isLocked = () => window.ask<boolean>("document.body.innerText.includes('Enter PIN')");
  const open = async () => {
    await expect.poll(isLocked).toBe(true);
    screen.xdotool("key", "--delay", "60", "1", "2", "3", "4");
    await expect.poll(isLocked).toBe(false);
  };
  const active = () => screen.xdotool("getactivewindow");
  const activate = (id: string) => {
    screen.xdotool("windowactivate", id);
    return expect.poll(active).toBe(id);
  };
  const press = async (selector: string) => {
    const focus = `(() => {
      const button = document.querySelector(${JSON.stringify(selector)});
      button?.focus();
      return button !== null && document.activeElement === button;
    })()`;
    await expect.poll(() => window.ask(focus)).toBe(true);
    // A key right after others would belong to what they were typed into.
    await delay(600);
    screen.xdotool("key", "space");
  };
  /** Opens the dialog and gives its window. */
  const look = async () => {
    await press("button[title=Image]");
    const dialog = await vi.waitFor(() => {
      const id = active();
      // In between no window is active.
      expect(["", window.id, other.id]).not.toContain(id);
      return id;
    });
    // Nobody leaves it before the host has begun to look after them.
    await vi.waitFor(() => execFileSync("pgrep", ["-P", String(host.process.pid), "xprop"]));
    await delay(patienceFor(300));
    return dialog;
  };
  const choose = async () => {
    screen.xdotool("type", "--delay", "20", file);
    await expect
      .poll(() => {
        screen.xdotool("key", "alt+o");
        return active();
      })
      .toBe(window.id);
  };
  const caption = () => window.ask<string>("document.querySelector('[role=dialog] textarea')?.value");
  const describeFile = async () => {
    // Its field is there.
    await expect.poll(caption).toBe("");
    screen.xdotool("type", "--delay", "20", "By the sea");
    await expect.poll(caption).toBe("By the sea");
  };

  beforeAll(async () => {
    screen = await RealScreen.open();
    const lock = { "zelk.appLock.enabled": true, "zelk.appLock.pinHash": pin1234 };
    host = await runSetUpHost(lock, { environment: { DISPLAY: screen.display } });
    other = await RealWindow.open(screen, "data:text/html,<title>Other</title>");
    window = await RealWindow.open(screen, host.address);
  });
  afterAll(async () => {
    await window.close();
    await other.close();
    await screen.close();
    rmSync(folder, { recursive: true });
  });

  it("cost no PIN", async () => {
    await open();
    const chat = "document.querySelector('[role=option][aria-label^=Karin]')";
    await expect.poll(() => window.ask(`${chat} !== null`)).toBe(true);
    await window.ask(`${chat}.click()`);
    await look();
    await choose();
    await describeFile();
    expect(await isLocked()).toBe(false);
    await window.ask("[...document.querySelectorAll('[role=dialog] button')].at(-1).click()");
    await expect.poll(caption).toBe(undefined);
  });

  it.each<[string, () => Promise<unknown>]>([
    ["goes on to another window", () => activate(other.id)],
    ["minimises the program", async () => screen.xdotool("windowminimize", window.id)],
  ])("cost one when somebody %s meanwhile, and then their words go to the caption", async (_name, leave) => {
    const dialog = await look();
    await leave();
    await expect.poll(isLocked).toBe(true);
    screen.xdotool("windowactivate", window.id);
    await activate(dialog);
    await choose();
    await open();
    await describeFile();
    await window.ask("[...document.querySelectorAll('[role=dialog] button')].at(-1).click()");
    await expect.poll(caption).toBe(undefined);
  });
});
