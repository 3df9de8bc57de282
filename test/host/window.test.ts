import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import {
  chmodSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as delay } from "node:timers/promises";
import { afterAll, beforeAll, expect, test } from "vitest";
import { holdProfile } from "../support/holdProfile.ts";
import { openPage } from "../support/openPage.ts";

// A program that notes its command line stands in for the window's browser; a real one then opens what it was given.

const folder = mkdtempSync(join(tmpdir(), "zelk-window-"));
const data = join(folder, "data");
const standIn = join(folder, "browser");
const noted = join(folder, "noted");
/** The numbers of its processes: a second start leaves its own behind. */
const browsers = join(folder, "browsers");
const started: ChildProcess[] = [];

beforeAll(() => {
  writeFileSync(
    standIn,
    `#!/bin/sh\necho $$ >> ${browsers}\necho "$@" > ${noted}.new\nmv ${noted}.new ${noted}\nexec sleep $SECONDS_OPEN\n`,
  );
  chmodSync(standIn, 0o700);
});
afterAll(async () => {
  for (const child of started) {
    if (child.exitCode !== null) continue;
    child.kill();
    await once(child, "exit");
  }
  for (const pid of readFileSync(browsers, "utf8").trim().split("\n")) {
    try {
      process.kill(Number(pid));
    } catch {
      // It went with the program.
    }
  }
  rmSync(folder, { recursive: true, maxRetries: 5 });
});

/** Starts the program with a window; gives the address that its browser was told to open. */
async function start(directory: string, secondsOpen: number): Promise<string> {
  rmSync(noted, { force: true });
  const script = join(import.meta.dirname, "../../scripts/start.mjs");
  const args = [script, "--simulator", "{}", "--port", "0", "--data", directory];
  const env = { ...process.env, DISPLAY: ":9", ZELK_BROWSER: standIn, SECONDS_OPEN: String(secondsOpen) };
  started.push(spawn(process.execPath, args, { env, stdio: "ignore" }));
  await expect.poll(() => existsSync(noted), { timeout: 60_000 }).toBe(true);
  return /--app=(\S+)/.exec(readFileSync(noted, "utf8"))?.[1] ?? "";
}

test("the window finds the program without a secret on a command line, also that of a second start", async () => {
  for (const says of ["Agree and continue", "open in another window"]) {
    const address = await start(data, 600);
    const file = new URL(address);
    expect(file.protocol).toBe("file:");
    expect(statSync(file).mode & 0o777).toBe(0o600);
    const code = /code=(\w+)/.exec(readFileSync(file, "utf8"))?.[1];
    expect(code).toHaveLength(32);
    expect(readFileSync(noted, "utf8")).not.toContain(code);

    const page = await openPage();
    await page.goto(address);
    await page.getByText(says).first().waitFor();
    expect(existsSync(file)).toBe(false);
  }
});

test("a browser of an earlier run that is asked for the window may be slow to show it", async () => {
  const directory = join(folder, "crashed");
  mkdirSync(join(directory, "window"), { recursive: true });
  holdProfile(join(directory, "window"));
  const address = await start(directory, 0);
  // Longer than a browser that can't show anything is waited for.
  await delay(4000);
  const page = await openPage();
  await page.goto(address);
  await page.getByText("Agree and continue").waitFor();
});
