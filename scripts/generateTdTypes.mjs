// Turns the declarations of `@prebuilt-tdlib/types` into what the code works with:
//   protocol/generated/td.ts          types with "@type", 64-bit numbers as bigint or decimal text
//   protocol/generated/tdSchema.json  the same as data, so that requests and replies can be checked at run time

import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from "node:fs";
import { createRequire } from "node:module";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { root } from "./common.mjs";

const source = createRequire(import.meta.url).resolve("@prebuilt-tdlib/types/tdlib-types.d.ts");
const outDir = join(root, "protocol/generated");
const typesFile = join(outDir, "td.ts");
const schemaFile = join(outDir, "tdSchema.json");

const inputs = [source, fileURLToPath(import.meta.url)].map((file) => statSync(file).mtimeMs);
if (!existsSync(schemaFile) || statSync(schemaFile).mtimeMs <= Math.max(...inputs)) generate();

function generate() {
  const lines = readFileSync(source, "utf8").split("\n");

  /** @type {Record<string, Record<string, { type: string, optional: boolean }>>} */
  const classes = {};
  /** @type {Record<string, string[]>} */
  const unions = {};
  /** @type {Record<string, string>} */
  const functions = {};

  let currentClass = null;
  let currentUnion = null;
  let inResults = false;
  for (const line of lines) {
    const classStart = /^ {2}export type ([\w$]+) = \{$/.exec(line);
    if (classStart) {
      inResults = classStart[1] === "$FunctionResultByName";
      currentClass = inResults || classStart[1].startsWith("$") ? null : classStart[1];
      if (currentClass) classes[currentClass] = {};
      continue;
    }
    if (line === "  }") {
      currentClass = null;
      inResults = false;
      continue;
    }
    const alias = /^ {2}export type ([\w$]+) = ([\w$]+)$/.exec(line);
    if (alias) {
      unions[alias[1]] = [alias[2]];
      continue;
    }
    const unionStart = /^ {2}export type ([\w$]+) =$/.exec(line);
    if (unionStart) {
      currentUnion = unionStart[1].startsWith("$") ? null : unionStart[1];
      if (currentUnion) unions[currentUnion] = [];
      continue;
    }
    const member = /^ {4}\| ([\w$]+)$/.exec(line);
    if (member && currentUnion) {
      unions[currentUnion].push(member[1]);
      continue;
    }
    const field = /^ {4}(?:readonly )?(\w+)(\?)?: (.*),$/.exec(line);
    if (!field) continue;
    if (inResults) functions[field[1]] = field[3];
    else if (currentClass && field[1] !== "_") {
      const type = field[3]
        .replace("string /* base64 */", "bytes")
        .replace("number | string", "int64")
        .replaceAll("ReadonlyArray<", "Array<");
      classes[currentClass][field[1]] = { type, optional: field[2] === "?" };
    }
  }

  // Replies declare 64-bit numbers as plain texts; only the input form of a class tells which ones they are,
  // and for classes without one the names that always mean such a number.
  const always64 = /(custom_emoji|sticker_set|sound|effect|media_album)_id$/;
  for (const name of ["chatPosition", "savedMessagesTopic", "directMessagesChatTopic", "forumTopic"]) {
    classes[name].order.type = "int64";
  }
  for (const [name, fields] of Object.entries(classes)) {
    for (const [key, field] of Object.entries(fields)) {
      if (field.type === "string" && always64.test(key)) field.type = "int64";
    }
    const input = classes[`${name}$Input`];
    if (!input) continue;
    for (const [key, field] of Object.entries(fields)) {
      if (input[key]?.type.includes("int64")) field.type = input[key].type;
    }
  }

  const types = readFileSync(source, "utf8")
    .replace("declare module 'tdlib-types' {\n", "")
    .replace(/\n}\s*$/, "\n")
    .replaceAll(/^( {4}(?:readonly )?)_: '/gm, "$1'@type': '")
    .replaceAll("{ readonly _: T }", "{ readonly '@type': T }")
    .replaceAll(/number \| string/g, "TdInt64")
    .replaceAll(/^ {2}/gm, "");
  const prelude =
    "/** A 64-bit number: bigint in the program, decimal text in JSON. */\nexport type TdInt64 = bigint | string | number\n\n";

  mkdirSync(outDir, { recursive: true });
  writeWhole(typesFile, prelude + types);
  writeWhole(schemaFile, JSON.stringify({ functions, classes, unions }));
}

/** Half a file, as a full disk leaves it, would pass for a new one from then on. */
function writeWhole(file, text) {
  const unfinished = `${file}.${process.pid}`;
  try {
    writeFileSync(unfinished, text);
    renameSync(unfinished, file);
  } catch (error) {
    rmSync(unfinished, { force: true });
    throw error;
  }
}
