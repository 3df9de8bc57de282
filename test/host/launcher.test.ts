/*
 * Runs the start script with bad options, ports, settings or browsers, and checks its exit code
 * and what it writes to stderr. The starts share one data directory, which is also their HOME, so
 * a file that one test leaves there is met by the next. The shared `start` waits until the script
 * has ended, and therefore suits only starts that end by themselves.
 */
import { spawnSync } from "node:child_process";
import { chmodSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";

const data = mkdtempSync(join(tmpdir(), "zelk-launcher-"));
// The first start may have to build.
beforeAll(() => void start(["--quiet"]));
afterAll(() => rmSync(data, { recursive: true }));

/**
 * The environment is replaced, not extended: a DISPLAY or a browser setting of the machine that
 * runs the tests doesn't reach the script unless a case passes it.
 */
function start(args: string[], environment: Record<string, string> = {}) {
  const script = join(import.meta.dirname, "../../scripts/start.mjs");
  // A case may bring its own `--data`. It comes after this one and is the one that counts, as the
  // cases with an empty name and `/dev/null` show.
  const { status, stderr } = spawnSync(process.execPath, [script, "--data", data, ...args], {
    encoding: "utf8",
    env: { PATH: process.env.PATH, HOME: data, ...environment },
  });
  return { status, lines: stderr.trimEnd().split("\n") };
}

test.each([
  { what: "no display", args: [], says: "There is no display" },
  {
    what: "no browser",
    args: [],
    environment: { DISPLAY: ":9", ZELK_BROWSER: "/none" },
    says: "ZELK_BROWSER",
  },
  {
    what: "a folder for a browser",
    args: [],
    environment: { DISPLAY: ":9", ZELK_BROWSER: "/usr" },
    says: "ZELK_BROWSER names no program",
  },
  {
    what: "an unknown option",
    args: ["--no-window", "--quiet"],
    says: "--no-window, --port N and --data DIR",
  },
  { what: "no port", args: ["--no-window", "--port", "many"], says: '"many" is no port' },
  { what: "no data directory", args: ["--no-window", "--data", ""], says: "--data names no folder" },
  {
    what: "a data directory that isn't one",
    args: ["--no-window", "--data", "/dev/null"],
    says: "can't be used",
  },
])("says in one sentence what is wrong: $what", ({ args, environment, says }) => {
  const { status, lines } = start(args, environment);
  expect(status).toBe(1);
  // One matcher in the array means exactly one line, so a stack trace after the sentence would
  // fail the test.
  expect(lines).toEqual([expect.stringContaining(says)]);
});

test("says that the port is taken or the settings are damaged", async () => {
  const server = createServer();
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  const { port } = server.address() as AddressInfo;
  // While the child runs, spawnSync blocks this process, but the system still holds the listening
  // port, so the child finds it taken.
  expect(start(["--no-window", "--port", String(port)]).lines).toEqual([expect.stringContaining("is taken")]);
  server.close();
  // `{` can't be parsed, whereas `null` is valid JSON without being an object. Both have to count
  // as damage.
  for (const damaged of ["{", "null"]) {
    writeFileSync(join(data, "preferences.json"), damaged);
    expect(start(["--no-window"]).lines).toEqual([expect.stringContaining("is damaged")]);
  }
});

test.each([
  {
    what: "its complaint, without what it says of everything",
    words: `[7:9:1229/1200.5:ERROR:dbus/bus.cc:405] Failed to connect to the bus
[7:7:1229/1200.6:FATAL:zygote_host_impl_linux.cc(128)] No usable sandbox!
#0 0x56 (/usr/lib/chromium/chromium+0x85)`,
    says: "It says: No usable sandbox!",
  },
  {
    what: "not its helpers",
    words: `[7:7:1229/1200.5:ERROR:chrome/browser/process_singleton_posix.cc:349] Failed to create /stick/SingletonLock
[9:9:0100/0000.5:ERROR:content/zygote/zygote_linux.cc:662] write: Broken pipe (32)`,
    says: "It says: Failed to create",
  },
  {
    what: "whatever it says",
    words: "Sorry, home directories outside of /home aren't supported.",
    says: "home dir",
  },
])("a browser that ends at once is asked for its reason: $what", ({ words, says }) => {
  const browser = join(data, "browser");
  // The quotes around END keep the shell from expanding anything in the words, so they reach
  // stderr as they stand.
  writeFileSync(browser, `#!/bin/sh\ncat >&2 <<'END'\n${words}\nEND\nexit 1\n`);
  chmodSync(browser, 0o700);
  // Replaces the damaged settings of the test before, with which the start would end before it
  // came to the browser.
  writeFileSync(join(data, "preferences.json"), "{}");
  const { status, lines } = start(["--simulator", "{}"], { DISPLAY: ":9", ZELK_BROWSER: browser });
  expect(status).toBe(1);
  expect(lines.at(-2)).toContain("ended without showing the program");
  // The reason is the last line. In the first case the bus error and the stack line are passed
  // over, and `No usable sandbox!` comes without its bracketed prefix.
  expect(lines.at(-1)).toContain(says);
});
