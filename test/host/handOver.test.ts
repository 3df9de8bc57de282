/*
 * Runs the host with a module loaded ahead through `NODE_OPTIONS`, and checks a connection that is
 * used at once and one that is broken off. `start` passes on what `enter` yields, as the handmade
 * request needs those headers.
 */
import { get } from "node:http";
import { pathToFileURL } from "node:url";
import { afterEach, expect, test } from "vitest";
import { HostConnection, socketAddress } from "../../src/platform/host/HostConnection.ts";
import { connectPage, enter } from "../support/connectPage.ts";
import { type HostRun, runHost } from "../support/runHost.ts";

// The page's socket goes from the host to the library process, and one of them is slow just then.

let host: HostRun;
// There is no host yet if the first start failed.
afterEach(() => host?.stop());

async function start(rests: Record<string, string>): ReturnType<typeof enter> {
  const slowness = pathToFileURL(`${import.meta.dirname}/slowHandOver.mjs`).href;
  host = await runHost({ environment: { NODE_OPTIONS: `--import=${slowness}`, ...rests } });
  return enter(host.address);
}

test("a page's first request arrives", async () => {
  await start({ HOST_REST: "150", LIBRARY_REST: "300" });
  const page = await connectPage();
  expect(await page.library.execute('{"@type":"testSquareInt","x":3}')).toBeTruthy();
  page.close();
});

test("a page that leaves meanwhile takes the process along, and the next page works", async () => {
  const headers = await start({ HOST_REST: "300" });
  const page = await HostConnection.open({ takeOver: false });
  // `get` speaks HTTP, so the opening of the socket is written out by hand below.
  const address = socketAddress(`td?session=${page.welcome.sessionId}`).replace("ws:", "http:");
  // The protocol wants 16 bytes in base64 as the key, and "sixteen letters." has just that many.
  const handshake = {
    connection: "Upgrade",
    upgrade: "websocket",
    "sec-websocket-version": "13",
    "sec-websocket-key": btoa("sixteen letters."),
  };
  // Breaking off raises an error on the request, which would go uncaught without a listener.
  const request = get(address, { headers: { ...headers, ...handshake } }).on("error", () => {});
  // Once the request is written out, the page leaves without waiting for an answer.
  request.on("finish", () => request.destroy());
  expect(await page.ended).toBe("libraryStopped");
  (await connectPage()).close();
});
