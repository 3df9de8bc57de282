import { expect, it } from "vitest";
import { writeSummaryPngTemp } from "./writeSummaryPngTemp.ts";

it.each([
  ["zelk-summary-Photos.PNG", "zelk-summary-Photos"],
  ["a/b::c\n d", "a_b_c_ d"],
  ["x".repeat(200), "x".repeat(80)],
])("gives the picture of %j a name that can be one", async (name, expected) => {
  const files = { temporaryDirectory: "/tmp", write: async () => {} };
  expect(await writeSummaryPngTemp(new Uint8Array(1), name, files)).toBe(`/tmp/${expected}.png`);
});
