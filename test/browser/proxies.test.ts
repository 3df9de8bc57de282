/*
 * Walks through the proxy settings of a program that isn't signed in yet: a proxy is added and
 * deleted by hand, then the rescue finds one by itself. The proxies it can find come from a small
 * local server, which has to listen before the host starts, because the host gets its address
 * through the environment.
 */
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { afterAll, beforeAll, expect, test } from "vitest";
import { appears } from "../support/appears.ts";
import { openPage } from "../support/openPage.ts";
import type { HostRun } from "../support/runHost.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";

let catalog: Server;
let host: HostRun;

beforeAll(async () => {
  const proxies = [
    { server: "unreachable.example", port: 1080 },
    { server: "good.example", port: 1080 },
  ];
  // Whatever is asked for, the answer is the same list, with the unreachable proxy ahead of the
  // good one.
  catalog = createServer((_, response) => response.end(JSON.stringify({ proxies })));
  await new Promise<void>((resolve) => catalog.listen(0, "127.0.0.1", resolve));
  const { port } = catalog.address() as AddressInfo;
  // Nothing is expected to listen at port 1, so the list has to come from the second address.
  const environment = { ZELK_PROXY_CATALOG_URLS: `http://127.0.0.1:1/ http://127.0.0.1:${port}/` };
  host = await runSetUpHost({}, { simulator: { start: "phone" }, environment });
});

afterAll(() => {
  catalog.close();
});

test("somebody behind a block gets a proxy before signing in, by hand and by the rescue", async () => {
  const page = await openPage({ locale: "en", viewport: { width: 360, height: 800 } });
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  const choice = (name: string | RegExp) => page.getByRole("radio", { name });
  await page.goto(host.address);
  await button("Proxy").click();
  await page.getByText("No response").waitFor();

  await button("Add proxy").click();
  await page.getByLabel("Server").fill("own.example");
  // A server without a port can't be saved.
  expect(await button("Save").isDisabled()).toBe(true);
  // The field drops what isn't a digit, so this becomes 8080.
  await page.getByLabel("Port").fill("80x80");
  await button("Save").click();
  await page.getByRole("radio", { name: /own\.example:8080/, checked: true }).waitFor();

  await button("Edit proxy").click();
  await button("Delete proxy").click();
  await button("Delete").click();
  // The proxy added by hand has to be gone before the rescue, which then starts without it.
  await choice(/own/).waitFor({ state: "detached" });

  // The watch for the message begins before the click, so that even a message shown briefly is
  // noticed.
  await Promise.all([appears(page, "Connected via good.example (87 ms)"), button("Network rescue").click()]);
  await page.getByRole("radio", { name: /good\.example/, checked: true }).waitFor();
});
