import { once } from "node:events";
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as delay } from "node:timers/promises";
import { expect, test } from "vitest";
import { libraryProcess, runHost } from "../support/runHost.ts";

test("a start while the last run still closes its accounts waits, and runs the program itself", async () => {
  const data = mkdtempSync(join(tmpdir(), "zelk-start-"));
  const first = await runHost({ data });
  const library = libraryProcess(first);
  process.kill(library, "SIGSTOP");
  const ended = once(first.process, "exit");
  first.process.kill();
  const starting = runHost({ data });
  await delay(1500);
  // Whoever takes the port now must not be asked for the program.
  expect(JSON.parse(readFileSync(join(data, "host.json"), "utf8"))).not.toHaveProperty("key");
  process.kill(library, "SIGCONT");
  const second = await starting;
  await ended;
  const { status } = await fetch(second.address, { redirect: "manual" });
  expect(status).toBe(303);
  await second.stop();
  rmSync(data, { recursive: true });
}, 60_000);
