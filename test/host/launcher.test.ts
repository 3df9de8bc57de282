import { spawnSync } from "node:child_process";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";

const data = mkdtempSync(join(tmpdir(), "zelk-launcher-"));
// The first start may have to build.
beforeAll(() => void start(["--quiet"]));
afterAll(() => rmSync(data, { recursive: true }));

function start(args: string[], environment: Record<string, string> = {}) {
  const script = join(import.meta.dirname, "../../scripts/start.mjs");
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
    what: "an unknown option",
    args: ["--no-window", "--quiet"],
    says: "--no-window, --port N and --data DIR",
  },
  { what: "no port", args: ["--no-window", "--port", "many"], says: '"many" is no port' },
  {
    what: "a data directory that isn't one",
    args: ["--no-window", "--data", "/dev/null"],
    says: "can't be used",
  },
])("says in one sentence what is wrong: $what", ({ args, environment, says }) => {
  const { status, lines } = start(args, environment);
  expect(status).toBe(1);
  expect(lines).toEqual([expect.stringContaining(says)]);
});

test("says that the port is taken or the settings are damaged", async () => {
  const server = createServer();
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  const { port } = server.address() as AddressInfo;
  expect(start(["--no-window", "--port", String(port)]).lines).toEqual([expect.stringContaining("is taken")]);
  server.close();
  for (const damaged of ["{", "null"]) {
    writeFileSync(join(data, "preferences.json"), damaged);
    expect(start(["--no-window"]).lines).toEqual([expect.stringContaining("is damaged")]);
  }
});
