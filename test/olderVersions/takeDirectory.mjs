// node test/olderVersions/takeDirectory.mjs DIRECTORY NAME
//
// Keeps what this version leaves in its data directory, for the test that opens it with later ones. Leave there what that
// test looks for: `npm run demo -- --data DIRECTORY --answers "sendMessage 9999s"` keeps messages on their way.

import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { join, resolve } from "node:path";

const [directory = "", name = ""] = process.argv.slice(2);
const data = resolve(directory);
const ofLibrary = ["", "account-1/"].flatMap((account) =>
  ["td.binlog", "own-words.json"].map((file) => `support/tdlib/${account}${file}`),
);

/** Nothing tells where it was. The simulator makes numbers of files from their paths. */
const read = (file) =>
  readFileSync(join(data, file), "utf8").replaceAll(data, "%DATA%").replaceAll(data.replace(/\W/g, "_"), "_");

const files = { "preferences.json": JSON.parse(read("preferences.json")) };
for (const file of ofLibrary) if (existsSync(join(data, file))) files[file] = read(file);
writeFileSync(
  join(import.meta.dirname, "directories", `${name}.json`),
  `${JSON.stringify(files, null, 2)}\n`,
);
