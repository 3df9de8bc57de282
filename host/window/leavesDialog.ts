import { spawn } from "node:child_process";
import { createInterface } from "node:readline";
import { findProgram } from "./browser.mjs";

const longestMs = 300_000;

/**
 * Whether the user goes from a dialog that the window opens now to a third window. Only desktops with X11 and "xprop"
 * tell it; with others the answer is always no.
 */
export async function leavesDialog(): Promise<boolean> {
  const teller = findProgram("xprop");
  // There it knows only some of the windows.
  const isWayland = !!process.env.WAYLAND_DISPLAY;
  if (!teller || isWayland) return false;
  const child = spawn(teller, ["-root", "-spy", "_NET_ACTIVE_WINDOW"], {
    stdio: ["ignore", "pipe", "ignore"],
    timeout: longestMs,
  });
  child.once("error", () => {});
  const seen = new Set<string>();
  try {
    for await (const line of createInterface({ input: child.stdout })) {
      // In between there is none, "0x0".
      const window = /0x[1-9a-f]\w*/.exec(line)?.[0];
      if (!window) continue;
      const isBack = seen.size === 2 && seen.values().next().value === window;
      seen.add(window);
      if (isBack || seen.size > 2) break;
    }
  } finally {
    child.kill();
  }
  return seen.size > 2;
}
