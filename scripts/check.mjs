// `npm run check`: format, lint and types, quick enough for every save.

import { spawn } from "node:child_process";
import { join } from "node:path";
import { root } from "./common.mjs";
import { installPackages } from "./install.mjs";

/** Runs a package's command; resolves with its exit code and prints what it said once it is done. */
function run(name, args) {
  return new Promise((resolve) => {
    const child = spawn(join(root, "node_modules/.bin", name), args, { cwd: root });
    let output = "";
    for (const stream of [child.stdout, child.stderr]) stream.on("data", (text) => (output += text));
    child.on("close", (code) => {
      if (code !== 0) console.log(output);
      console.log(`${name}: ${code === 0 ? "fine" : "found faults"}`);
      resolve(code);
    });
  });
}

export async function checkSources() {
  installPackages();
  await import("./generateTdTypes.mjs");
  const codes = await Promise.all([run("biome", ["check", "--error-on-warnings"]), run("tsc", [])]);
  return codes.every((code) => code === 0);
}

if (process.argv[1] === import.meta.filename && !(await checkSources())) process.exit(1);
