/*
 * Tests the store of inflated documents with a loader that notes each address, so the length of
 * loaded tells a kept document from one fetched again.
 */
import { gzipSync } from "node:zlib";
import { beforeEach, expect, it } from "vitest";
import { InflatedStickers } from "./InflatedStickers.ts";

let loaded: string[];
let stickers: InflatedStickers;

const compressed = (text: string) => new Blob([gzipSync(text, { level: 1 })]);

beforeEach(() => {
  loaded = [];
  stickers = new InflatedStickers(async (address) => {
    loaded.push(address);
    return address === "broken" ? new Blob(["no gzip"]) : compressed(`{"nm":"${address}"}`);
  });
});

it("inflates a sticker once for all who show it, and forgets the one that was used longest ago", async () => {
  expect(await Promise.all([stickers.document("1"), stickers.document("1")])).toEqual([
    '{"nm":"1"}',
    '{"nm":"1"}',
  ]);
  // This fills all 32 places. Asking for "1" again makes "2" the oldest, so "33" pushes out "2":
  // "1" is still there at 33 loads, and "2" costs the 34th.
  for (let other = 2; other <= 32; other += 1) await stickers.document(String(other));
  await stickers.document("1");
  await stickers.document("33");
  expect(loaded).toHaveLength(33);
  await stickers.document("1");
  expect(loaded).toHaveLength(33);
  await stickers.document("2");
  expect(loaded).toHaveLength(34);
});

it("tries a broken file again, and refuses one that inflates without end", async () => {
  await expect(stickers.document("broken")).rejects.toThrow();
  await expect(stickers.document("broken")).rejects.toThrow();
  expect(loaded).toEqual(["broken", "broken"]);
  // Spaces compress to a tiny file but inflate to 33 MiB, past the limit of 8 MiB.
  const endless = new InflatedStickers(async () => compressed(" ".repeat(33 * 1024 * 1024)));
  await expect(endless.document("endless")).rejects.toThrow("too large");
});
