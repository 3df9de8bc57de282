/*
 * Ends a host whose disk takes `diskMs` for its work while writes are under way, and checks what
 * is left in the data directory. Both tests use the same directory, one host after the other.
 */
import { once } from "node:events";
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, test } from "vitest";
import { connectPage, enter } from "../support/connectPage.ts";
import { runHost } from "../support/runHost.ts";

const data = mkdtempSync(join(tmpdir(), "zelk-slow-disk-"));
afterAll(() => rmSync(data, { recursive: true, maxRetries: 5 }));

/** Who writes, and then tells the host to end, as a desktop does that is in a hurry. */
async function writeAndEnd(diskMs: number): Promise<void> {
  const host = await runHost({ data, diskMs });
  await enter(host.address);
  const page = await connectPage();
  const note = join(data, "documents/note.txt");
  // Not awaited, so that the writes are still under way when the signals come. The catch is
  // attached at once because a host that gives up may leave them to fail.
  const lost = [
    page.host.call("preferences.write", { first: 1 }),
    page.host.call("preferences.write", { second: 2 }),
    page.host.call("files.write", note, "Third"),
  ].map((written) => written.catch(() => {}));
  const ended = once(host.process, "exit");
  host.process.kill("SIGTERM");
  // A second signal must not cut short the writing that the first one waits for.
  host.process.kill("SIGTERM");
  await page.host.ended;
  await Promise.all([ended, ...lost]);
}

test("what pages wrote until the end is on the disk, however slow that is", async () => {
  await writeAndEnd(1500);
  expect(JSON.parse(readFileSync(join(data, "preferences.json"), "utf8"))).toEqual({ first: 1, second: 2 });
  expect(readFileSync(join(data, "documents/note.txt"), "utf8")).toBe("Third");
});

test("a disk that hangs doesn't keep the program for ever: the next start has it", async () => {
  const began = Date.now();
  await writeAndEnd(1_000_000);
  // The disk would take over 16 minutes, so the host must have given up by itself, but not before
  // it had waited for ten seconds.
  expect(Date.now() - began).toBeGreaterThan(10_000);
  // The start succeeds only if the run that gave up doesn't hold the directory any more.
  await (await runHost({ data })).stop();
});
