import { execFile, spawn } from "node:child_process";
import { createInterface } from "node:readline";
import { promisify } from "node:util";
import { findProgram } from "./browser.mjs";

const longestMs = 300_000;

const run = promisify(execFile);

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
      const window = windowIn(line);
      // In between there is none.
      if (!window) continue;
      // On a busy machine the dialog may be there before anybody looks.
      const owner = seen.size === 0 && (await ownerOf(window, teller));
      if (owner) seen.add(owner);
      const isBack = seen.size === 2 && seen.values().next().value === window;
      seen.add(window);
      if (isBack || seen.size > 2) break;
    }
  } finally {
    child.kill();
  }
  return seen.size > 2;
}

/** Only dialogs have one. */
async function ownerOf(window: string, teller: string): Promise<string | undefined> {
  const property = await run(teller, ["-id", window, "WM_TRANSIENT_FOR"]).catch(() => null);
  return property ? windowIn(property.stdout) : undefined;
}

/** "0x0" is none. */
function windowIn(text: string): string | undefined {
  return /0x[1-9a-f]\w*/.exec(text)?.[0];
}
