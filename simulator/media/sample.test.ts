/*
 * Compares the index with the folder in both directions, so a file that is added, lost or changed
 * in size fails until the index is made again.
 */
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, it } from "vitest";
import index from "./samples.json";

it("knows all files of the folder by their true size", () => {
  const folder = join(import.meta.dirname, "samples");
  // The listing includes folders, recognised by lacking a dot.
  const files = readdirSync(folder, { recursive: true, encoding: "utf8" }).filter((name) =>
    name.includes("."),
  );
  const sizes = files.map((name) => [name, readFileSync(join(folder, name)).length]);
  expect(Object.fromEntries(Object.entries(index).map(([name, { size }]) => [name, size]))).toEqual(
    Object.fromEntries(sizes),
  );
});
