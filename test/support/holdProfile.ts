import { spawn } from "node:child_process";
import { symlinkSync } from "node:fs";
import { join } from "node:path";
import { onTestFinished } from "vitest";
import { endProcess } from "./endProcess.ts";

/** Stands in for a browser that has this profile open, until the test's end. */
export function holdProfile(profile: string): void {
  const waiting = ["-e", "setInterval(() => {}, 1000)", "--"];
  const browser = spawn(process.execPath, [...waiting, `--user-data-dir=${profile}`], { stdio: "ignore" });
  onTestFinished(() => endProcess(browser));
  symlinkSync(`machine-${browser.pid}`, join(profile, "SingletonLock"));
}
