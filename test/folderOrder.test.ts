/*
 * Checks how the sources under src depend on each other by reading them as text, without running
 * them. The rows of the architecture table give folders their rank, `sources` holds the text by
 * path, and `importsOf` holds the relative imports that aren't types, resolved from the root.
 * `linksThat` turns a rule about two paths into a list of sentences, so a failing test prints the
 * pairs themselves. The circle test walks the same map, and the last test searches the text for
 * names reserved to a few files.
 */
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";

const root = join(import.meta.dirname, "..");

/** The rows of the table in docs/architecture.md; the row with "…" is that of every folder it doesn't name. */
const rows = readFileSync(join(root, "docs/architecture.md"), "utf8")
  .split("\n")
  .filter((line) => /^\| `(src|protocol)/.test(line))
  .map((line) => line.split("|")[1]!);
const featureRow = rows.findIndex((row) => row.includes("…"));

/**
 * `src/a/b/c.ts` belongs to `src/a`, but `protocol/a/b.ts` to `protocol`: the second level counts
 * below src alone.
 */
const folderOf = (path: string) =>
  path.startsWith("src/") ? path.split("/", 2).join("/") : path.split("/")[0]!;

function rowOf(path: string): number {
  // The backticks are part of the search, so `src/chat` doesn't match a row that names
  // `src/chats`.
  const named = rows.findIndex((row) => row.includes(`\`${folderOf(path)}\``));
  return named < 0 ? featureRow : named;
}

/** Imports of types vanish from the program, so they may point anywhere. */
const valueImport = /^(?:import|export)\s+(?!type\b)(?:[^;"]*?\bfrom\s+)?"(\.[^"]+)"/gm;

const sources = new Map(
  readdirSync(join(root, "src"), { recursive: true, encoding: "utf8" })
    .map((name) => `src/${name}`)
    .filter((path) => /\.tsx?$/.test(path) && !/\.test\.|\/testing\//.test(path))
    .map((path) => [path, readFileSync(join(root, path), "utf8")]),
);
const importsOf = new Map(
  [...sources].map(([path, text]) => [
    path,
    [...text.matchAll(valueImport)].map(([, target]) => join(path, "..", target!)),
  ]),
);

const linksThat = (isWrong: (path: string, target: string) => boolean) =>
  [...importsOf].flatMap(([path, targets]) =>
    targets.filter((target) => isWrong(path, target)).map((target) => `${path} uses ${target}`),
  );

test("folders use only those above them in docs/architecture.md", () => {
  // A larger index is further down the table. Folders that share a row may use each other.
  const isWrong = (path: string, target: string) =>
    /^(src|protocol)\//.test(target) && rowOf(target) > rowOf(path);
  // Without rows each path would get -1, and no link could be wrong.
  expect(rows.length).toBeGreaterThan(5);
  expect(linksThat(isWrong)).toEqual([]);
});

test("features don't use each other: they open each other's pages by name", () => {
  const isWrong = (path: string, target: string) =>
    rowOf(path) === featureRow && rowOf(target) === featureRow && folderOf(path) !== folderOf(target);
  expect(linksThat(isWrong)).toEqual([]);
});

test("no files import each other in a circle", () => {
  const done = new Set<string>();
  const findCircle = (path: string, way: readonly string[]): readonly string[] | undefined => {
    // With the way a, b, c and the path b this gives b, c, b.
    if (way.includes(path)) return [...way.slice(way.indexOf(path)), path];
    if (done.has(path)) return undefined;
    for (const target of importsOf.get(path) ?? []) {
      const circle = findCircle(target, [...way, path]);
      if (circle) return circle;
    }
    // Only after all its imports led to no circle, so that later starts can skip it.
    done.add(path);
    return undefined;
  };
  expect([...importsOf.keys()].map((path) => findCircle(path, [])).find((circle) => circle)).toBeUndefined();
});

test.each([
  [
    "the browser's storage, which doesn't end with an account, is for the start and the host's absence alone",
    /\b(?:localStorage|sessionStorage|indexedDB)\b|\bcaches\.\w+\(|\bdocument\.cookie\b/,
    /^src\/(platform\/host|start)\//,
  ],
  [
    "what an account has outside its own objects is made by `perAccount`",
    /\bWeakMap<\s*(?:object|(?:\w*Account|Owner|TdClient)\b)/,
    /^src\/tdlib\/perAccount\.ts$/,
  ],
])("%s", (_, isUsed, allowed) => {
  const users = [...sources].filter(([, text]) => isUsed.test(text)).map(([path]) => path);
  // A pattern that no longer finds even the allowed files fails here instead of passing unnoticed.
  expect(users.filter((path) => allowed.test(path))).not.toEqual([]);
  expect(users.filter((path) => !allowed.test(path))).toEqual([]);
});
