// `npm run bench [NAME…]`: runs the measurements in test/bench, one after the other, and prints their results.

import { readdirSync } from "node:fs";
import { join } from "node:path";
import { fail, root } from "./common.mjs";
import { installPackages } from "./install.mjs";

installPackages();
const { buildProgram } = await import("./build.mjs");
await buildProgram();
const { runnerImport } = await import("vite");

const folder = join(root, "test/bench");
const all = readdirSync(folder)
  .filter((name) => name.endsWith(".bench.ts"))
  .map((name) => name.replace(".bench.ts", ""));
const chosen = process.argv.slice(2);
const unknown = chosen.filter((name) => !all.includes(name));
if (unknown.length > 0) fail(`There is no measurement "${unknown[0]}". There are: ${all.join(", ")}`);

for (const name of chosen.length > 0 ? chosen : all) {
  const { module } = await runnerImport(join(folder, `${name}.bench.ts`), { root, logLevel: "error" });
  console.log(`\n${name}`);
  for (const { what, value, target } of await module.default())
    console.log(`  ${what}: ${value}${target ? `  (target: ${target})` : ""}`);
}
process.exit();
