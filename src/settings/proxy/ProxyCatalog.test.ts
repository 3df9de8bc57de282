import { expect, it } from "vitest";
import { delay } from "../../base/timing.ts";
import type { HttpResponse } from "../../platform/Platform.ts";
import { createTestPlatform } from "../../platform/testing/createTestPlatform.ts";
import { ProxyCatalog } from "./ProxyCatalog.ts";

function catalogWith(answers: Record<string, () => Promise<HttpResponse>>) {
  const settings = { proxyCatalogUrls: Object.keys(answers).join(" ") };
  return new ProxyCatalog(createTestPlatform({ settings, http: ({ url }) => answers[url]!() }));
}

const answer = (text: string, status = 200) => ({
  status,
  bytes: new TextEncoder().encode(text),
});
const listOf = (server: string) => answer(JSON.stringify({ proxies: [{ server, port: 1 }] }));

it("takes the first answer that holds a proxy, and keeps it for bad times", async () => {
  let isOnline = true;
  const slow = async () => {
    if (!isOnline) throw new Error("offline");
    await delay(20);
    return listOf("slow");
  };
  const catalog = catalogWith({
    "https://a.test": async () => answer('{"proxies":[]}'),
    "https://b.test": slow,
    "https://c.test": async () => answer(JSON.stringify({ proxies: [{ server: "error", port: 1 }] }), 500),
    "https://d.test": () => new Promise(() => {}),
  });
  expect((await catalog.fetch()).map((proxy) => proxy.server)).toEqual(["slow"]);
  isOnline = false;
  expect(catalog.cached.map((proxy) => proxy.server)).toEqual(["slow"]);
});

it("fails when no address answers", async () => {
  const catalog = catalogWith({ "https://a.test": async () => answer("<html>") });
  await expect(catalog.fetch()).rejects.toThrow("No proxy catalogue");
  expect([await catalog.fetchOrCached(), await catalogWith({}).fetchOrCached()]).toEqual([[], []]);
});
