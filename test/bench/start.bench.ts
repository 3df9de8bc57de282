import { spawn } from "node:child_process";
import { once } from "node:events";
import { chmodSync, existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as delay } from "node:timers/promises";
import { chromium } from "playwright-core";
import { findBrowser } from "../../host/window/browser.mjs";
import { format, median, type Result } from "./Result.ts";

const runs = 5;

/** From `npm start` to the first thing that the window shows, with everything installed and built. */
export default async function start(): Promise<Result[]> {
  const folder = mkdtempSync(join(tmpdir(), "zelk-start-"));
  const browser = join(folder, "browser");
  const settings = join(folder, "data/window/Default/Preferences");
  // The window's own browser, without a screen, and with a way to ask it for times, which the program forbids.
  writeFileSync(
    browser,
    `#!/bin/sh\nsed -i 's/"availability":2/"availability":1/' "${settings}"\nexec "${findBrowser()}" --headless=new --remote-debugging-port=0 "$@"\n`,
  );
  chmodSync(browser, 0o755);
  const times: number[] = [];
  // The first run makes the browser's profile.
  while (times.length <= runs) times.push(await startOnce(join(folder, "data"), browser));
  rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
  return [
    { what: "first picture after", value: format(median(times.slice(1)), "ms"), target: "under 2,000 ms" },
  ];
}

async function startOnce(data: string, browser: string): Promise<number> {
  const portFile = join(data, "window/DevToolsActivePort");
  rmSync(portFile, { force: true });
  const began = Date.now();
  const program = spawn("npm", ["start", "--", "--data", data, "--port", "0"], {
    stdio: "ignore",
    detached: true,
    env: { ...process.env, DISPLAY: ":0", ZELK_BROWSER: browser },
  });
  const ended = once(program, "exit");
  try {
    while (!existsSync(portFile)) await delay(100);
    // Asking while the page loads would slow it down.
    await delay(2500);
    return (await firstPaint(readFileSync(portFile, "utf8").split("\n")[0])) - began;
  } finally {
    process.kill(-(program.pid ?? 0), "SIGTERM");
    await ended;
  }
}

async function firstPaint(port: string | undefined): Promise<number> {
  const connection = await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
  const page = connection.contexts()[0]?.pages()[0];
  const paint = await page?.waitForFunction(
    () => performance.getEntriesByName("first-contentful-paint")[0]?.startTime,
  );
  const time = await paint?.evaluate((startTime) => performance.timeOrigin + (startTime ?? 0));
  await connection.close();
  if (!time) throw new Error("The window showed nothing");
  return time;
}
