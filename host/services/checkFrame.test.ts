import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { expect, test } from "vitest";
import { checkFrame, mayBeFramed } from "./checkFrame.ts";

test.each<[Record<string, string>, boolean]>([
  [{}, true],
  [{ "x-frame-options": "SAMEORIGIN" }, false],
  [{ "x-frame-options": "deny, deny" }, false],
  [{ "x-frame-options": "ALLOW-FROM https://example.org" }, true],
  [{ "content-security-policy": "default-src 'self'" }, true],
  [{ "content-security-policy": "default-src 'self'; frame-ancestors 'none'" }, false],
  [{ "content-security-policy": "Frame-Ancestors https://web.telegram.org" }, false],
  [{ "content-security-policy": "frame-ancestors *", "x-frame-options": "DENY" }, true],
  [{ "content-security-policy": "frame-ancestors *, frame-ancestors 'self'" }, false],
])("a page with %j", (headers, isShown) => {
  expect(mayBeFramed(new Headers(headers))).toBe(isShown);
});

test("asks the page itself, wherever it leads, and none that the program wouldn't show", async () => {
  const asked: (string | undefined)[] = [];
  const server = createServer(({ url }, response) => {
    asked.push(url);
    if (url === "/moved") response.writeHead(302, { location: "/closed" });
    if (url === "/closed") response.setHeader("x-frame-options", "DENY");
    response.end("A page");
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  expect(await checkFrame(`${origin}/open#signed`, origin)).toBe("shown");
  expect(await checkFrame(`${origin}/moved`, "http:")).toBe("refused");
  expect(await checkFrame(`${origin}/open`, "https:")).toBe("refused");
  expect(asked).toEqual(["/open", "/moved", "/closed"]);
  await new Promise((resolve) => {
    server.close(resolve);
    server.closeAllConnections();
  });
  expect(await checkFrame(`${origin}/open`, origin)).toBe("unreachable");
});
