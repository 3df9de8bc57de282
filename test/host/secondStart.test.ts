import { once } from "node:events";
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { type AddressInfo, createServer } from "node:net";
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
});

test("a start that finds the usual port taken uses another one, and the next is back", async () => {
  const data = mkdtempSync(join(tmpdir(), "zelk-port-"));
  const other = createServer().listen(0, "127.0.0.1");
  await once(other, "listening");
  const { port: usualPort } = other.address() as AddressInfo;
  const portOfStart = async () => {
    const host = await runHost({ data, takesUsualPort: true });
    await host.stop();
    return Number(new URL(host.address).port);
  };
  // As an earlier version left it.
  writeFileSync(join(data, "host.json"), JSON.stringify({ port: usualPort }));
  const away = await portOfStart();
  expect(away).not.toBe(usualPort);
  expect(await portOfStart()).toBe(away);
  other.close();
  expect(await portOfStart()).toBe(usualPort);
  rmSync(data, { recursive: true });
});
