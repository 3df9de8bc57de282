/*
 * Starts the program repeatedly with the same data directory, and checks which process answers and
 * at which port. `host.json` in that directory carries the port from one run to the next. One test
 * reads it to see how far the first run has got with ending; the other writes it to set up a past
 * run, and blocks ports with servers of its own.
 */
import { once } from "node:events";
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { type AddressInfo, createServer, type Server } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as delay } from "node:timers/promises";
import { expect, test } from "vitest";
import { libraryProcess, runHost } from "../support/runHost.ts";

const portOf = (server: Server) => (server.address() as AddressInfo).port;

/** One that the system gives to nobody who asks for any: other tests do that all the time. */
async function takeQuietPort(): Promise<Server> {
  for (;;) {
    // Gives 10000 to 29999, below the range from which Linux hands out ports by default. `once`
    // rejects when the server emits an error, so a taken port leads to another try.
    const server = createServer().listen(10_000 + Math.floor(Math.random() * 20_000), "127.0.0.1");
    const isTaken = await once(server, "listening").then(
      () => false,
      () => true,
    );
    if (!isTaken) return server;
  }
}

test("a start while the last run still closes its accounts waits, and runs the program itself", async () => {
  const data = mkdtempSync(join(tmpdir(), "zelk-start-"));
  const first = await runHost({ data });
  const library = libraryProcess(first);
  // A stopped library can't finish closing, which holds the first run in the middle of its end
  // until SIGCONT.
  process.kill(library, "SIGSTOP");
  const ended = once(first.process, "exit");
  first.process.kill();
  // Whoever takes the port now must not be asked for the program.
  await expect
    .poll(() => JSON.parse(readFileSync(join(data, "host.json"), "utf8")))
    .not.toHaveProperty("key");
  // Not awaited here: this start has to wait for the first run, which can't end before the library
  // goes on.
  const starting = runHost({ data });
  await delay(1500);
  process.kill(library, "SIGCONT");
  const second = await starting;
  await ended;
  // Without `manual`, fetch would follow the redirect and its status would be lost.
  const { status } = await fetch(second.address, { redirect: "manual" });
  expect(status).toBe(303);
  await second.stop();
  rmSync(data, { recursive: true });
});

test("a start that finds the usual port taken uses another one, and the next is back", async () => {
  const data = mkdtempSync(join(tmpdir(), "zelk-port-"));
  const other = await takeQuietPort();
  const usualPort = portOf(other);
  const portOfStart = async () => {
    const host = await runHost({ data, takesUsualPort: true });
    await host.stop();
    return Number(new URL(host.address).port);
  };
  const keep = (record: { port: number; usualPort: number }) =>
    writeFileSync(join(data, "host.json"), JSON.stringify({ ...record, root: data }));
  keep({ port: usualPort, usualPort });
  expect(await portOfStart()).not.toBe(usualPort);
  const spare = await takeQuietPort();
  const port = portOf(spare);
  await new Promise((resolve) => spare.close(resolve));
  // The record now says that the last run had to use the spare port. With the usual one still
  // taken, the same spare port is expected again, so the address doesn't change with each start.
  keep({ port, usualPort });
  expect(await portOfStart()).toBe(port);
  await new Promise((resolve) => other.close(resolve));
  // The usual port is free again and wins over the one used last.
  expect(await portOfStart()).toBe(usualPort);
  rmSync(data, { recursive: true });
});
