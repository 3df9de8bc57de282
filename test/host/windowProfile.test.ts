import { spawn, spawnSync } from "node:child_process";
import { once } from "node:events";
import {
  chmodSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as delay } from "node:timers/promises";
import { chromium } from "playwright-core";
import { expect, test } from "vitest";
import { findBrowser } from "../../host/window/browser.mjs";

const folder = mkdtempSync(join(tmpdir(), "zelk-window-profile-"));
const data = join(folder, "data");
const profile = join(data, "window");

function filesIn(path: string): string[] {
  if (!existsSync(path)) return [];
  return readdirSync(path, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => join(entry.parentPath, entry.name));
}

test("the window's browser stores no picture, and its tools can't look into the page", async () => {
  const browser = join(folder, "browser");
  writeFileSync(
    browser,
    `#!/bin/sh\nexec "${findBrowser()}" --headless=new --remote-debugging-port=0 "$@"\n`,
  );
  chmodSync(browser, 0o700);
  mkdirSync(data);
  writeFileSync(join(data, "preferences.json"), '{"zelk.terms.accepted.v2":true}');
  const script = join(import.meta.dirname, "../../scripts/start.mjs");
  const program = spawn(process.execPath, [script, "--simulator", "{}", "--port", "0", "--data", data], {
    env: { ...process.env, DISPLAY: ":9", ZELK_BROWSER: browser },
    stdio: "ignore",
  });
  const ended = once(program, "exit");
  const pictures = () => filesIn(join(data, "support/tdlib/profile_photos"));
  try {
    await expect.poll(() => pictures().length, { timeout: 60_000 }).toBeGreaterThan(5);
    // Time to show them, and to write them down.
    await delay(2000);
    const port = readFileSync(join(profile, "DevToolsActivePort"), "utf8").split("\n")[0];
    const tools = await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
    expect(tools.contexts().flatMap((context) => context.pages())).toEqual([]);
    await tools.close();
  } finally {
    program.kill();
    await ended;
  }
  // The browser's own processes write on for a moment.
  await expect.poll(() => spawnSync("pgrep", ["-f", profile]).status).toBe(1);
  const stored = filesIn(profile).map((path) => readFileSync(path));
  const parts = pictures().map((path) => readFileSync(path).subarray(-64));
  expect(parts.filter((part) => stored.some((content) => content.includes(part)))).toEqual([]);
  rmSync(folder, { recursive: true, maxRetries: 5 });
});
