import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";

const root = join(import.meta.dirname, "..");

/** The rows of the table in docs/architecture.md; the row with "…" is that of every folder it doesn't name. */
const rows = readFileSync(join(root, "docs/architecture.md"), "utf8")
  .split("\n")
  .filter((line) => /^\| `(src|protocol)/.test(line))
  .map((line) => line.split("|")[1]!);

function rowOf(path: string): number {
  const folder = path.startsWith("src/") ? path.split("/", 2).join("/") : path.split("/")[0];
  const named = rows.findIndex((row) => row.includes(`\`${folder}\``));
  return named < 0 ? rows.findIndex((row) => row.includes("…")) : named;
}

/** Imports of types vanish from the program, so they may point anywhere. */
const valueImport = /^(?:import|export)\s+(?!type\b)(?:[^;"]*?\bfrom\s+)?"(\.[^"]+)"/gm;

test("folders use only those above them in docs/architecture.md", () => {
  const files = readdirSync(join(root, "src"), { recursive: true, encoding: "utf8" })
    .map((name) => `src/${name}`)
    .filter((path) => /\.tsx?$/.test(path) && !/\.test\.|\/testing\//.test(path));
  const wrong = files.flatMap((path) =>
    [...readFileSync(join(root, path), "utf8").matchAll(valueImport)]
      .map(([, target]) => join(path, "..", target!))
      .filter((target) => /^(src|protocol)\//.test(target) && rowOf(target) > rowOf(path))
      .map((target) => `${path} uses ${target}`),
  );
  expect(rows.length).toBeGreaterThan(5);
  expect(wrong).toEqual([]);
});
