// `node test/telegram/scheme/takeScheme.mjs telegram_api.tl [NAME…]` writes the table anew from the scheme of the TDLib
// that the program ships (its repository has that file): all that the code beside this folder names in quotes, the
// names given here, and whatever the methods among them can be asked with.

import { spawnSync } from "node:child_process";
import { readdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";

const [schemeFile, ...given] = process.argv.slice(2);
const folder = join(import.meta.dirname, "..");
const table = join(folder, "scheme/table.ts");

/** @type {Map<string, { id: string, type: string, fields: string[], isMethod: boolean }>} */
const known = new Map();
let isMethod = false;
for (const line of readFileSync(schemeFile, "utf8").split("\n")) {
  if (line.startsWith("---")) isMethod = line === "---functions---";
  const [, name, id, fields, type] = /^([\w.]+)#(\w+) (.*)= (.+);$/.exec(line) ?? [];
  if (!name || name === "vector") continue;
  const words = fields.split(" ").filter((field) => field && !field.startsWith("{"));
  known.set(name, { id: id.padStart(8, "0"), type, fields: words, isMethod });
}

const chosen = new Set(given);
for (const file of readdirSync(folder, { recursive: true, encoding: "utf8" })) {
  if (!file.endsWith(".ts") || file.endsWith("table.ts")) continue;
  for (const [, name] of readFileSync(join(folder, file), "utf8").matchAll(/"([\w.]+)"/g))
    if (known.has(name)) chosen.add(name);
}

const typeOf = (field) => /([\w.#]+)>?$/.exec(field)[1];
const wanted = [...chosen].filter((name) => known.get(name)?.isMethod);
const seen = new Set();
for (const name of wanted) {
  for (const field of known.get(name).fields) {
    const type = typeOf(field);
    if (seen.has(type)) continue;
    seen.add(type);
    for (const [other, { type: found, isMethod: asks }] of known) {
      if (asks || found !== type) continue;
      chosen.add(other);
      wanted.push(other);
    }
  }
}

const rows = (areMethods) =>
  [...chosen]
    .filter((name) => known.get(name)?.isMethod === areMethods)
    .sort()
    .map((name) => {
      const { id, type, fields } = known.get(name);
      const key = name.includes(".") ? JSON.stringify(name) : name;
      return `  ${key}: ${JSON.stringify([id, type, ...fields].join(" "))},`;
    });

writeFileSync(
  table,
  `// Made by takeScheme.mjs: what the small Telegram speaks of the language between TDLib and Telegram's servers.
// Each line has the number, the type and the fields.

export const constructors = {
${rows(false).join("\n")}
} as const;

export const methods = {
${rows(true).join("\n")}
} as const;
`,
);
spawnSync(join(folder, "../../node_modules/.bin/biome"), ["format", "--write", table], { stdio: "inherit" });
