import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";

const root = join(import.meta.dirname, "../src");
const files = readdirSync(root, { recursive: true, encoding: "utf8" });
const read = (path: string) => readFileSync(join(root, path), "utf8");

const classesOf = new Map(
  files
    .filter((path) => path.endsWith(".module.css"))
    .map((path) => {
      const selectors = read(path).replace(/\/\*[\s\S]*?\*\/|\{[^{}]*\}/g, " ");
      return [path, new Set(Array.from(selectors.matchAll(/\.([a-z][\w-]*)/gi), ([, name]) => name!))];
    }),
);

/** What a style sheet lacks is undefined for the program, and nobody says so. */
test("every class that a view names is in its style sheet", () => {
  const missing = files
    .filter((path) => /\.tsx?$/.test(path))
    .flatMap((path) => {
      const text = read(path);
      return Array.from(text.matchAll(/^import (\w+) from "(\..+\.module\.css)";/gm)).flatMap(
        ([, styles, sheet]) => {
          const classes = classesOf.get(join(path, "..", sheet!))!;
          // A variable of the same name may be a text, of which something is called.
          const used = text.matchAll(new RegExp(`(?<![\\w./])${styles}\\.(\\w+)\\b(?!\\()`, "g"));
          return Array.from(used, ([, name]) => name!)
            .filter((name) => !classes.has(name) && name !== "length")
            .map((name) => `${path}: ${styles}.${name}`);
        },
      );
    });
  expect(missing).toEqual([]);
});
