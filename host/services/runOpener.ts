import { spawn } from "node:child_process";
import { findProgram } from "../window/browser.mjs";

/** Lets the desktop open an address or a file. False when it has no program for it. */
export function runOpener(target: string): Promise<boolean> {
  const opener = findProgram("xdg-open");
  if (!opener) return Promise.resolve(false);
  return new Promise((resolve) => {
    const child = spawn(opener, [target], { stdio: "ignore", detached: true });
    child.once("error", () => resolve(false));
    child.once("exit", (code) => resolve(code === 0));
    // It may go on for as long as the program that it started.
    setTimeout(resolve, 2000, true).unref();
    child.unref();
  });
}
