import { execFileSync } from "node:child_process";
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, it } from "vitest";

/** Properties that set those again whose names go on after theirs. */
const wholes = ["animation", "background", "margin", "mask", "padding", "transition"];

function builtStyles(): readonly string[] {
  const script = 'console.log((await import("./scripts/build.mjs").then((m) => m.buildProgram())))';
  const output = execFileSync(process.execPath, ["--input-type=module", "-e", script], { encoding: "utf8" });
  const assets = join(output.trim().split("\n").at(-1)!, "page/assets");
  return readdirSync(assets)
    .filter((name) => name.endsWith(".css"))
    .map((name) => readFileSync(join(assets, name), "utf8"));
}

it("the build puts no part of a property before its whole, which would undo it", () => {
  const undone = builtStyles().flatMap((text) =>
    [...text.matchAll(/([^{}]*)\{([^{}]*)\}/g)].flatMap(([, selector, block = ""]) => {
      const names = block.split(";").map((one) => one.split(":")[0]!.trim());
      return wholes.flatMap((whole) => {
        const before = names.slice(0, Math.max(0, names.lastIndexOf(whole)));
        return before.filter((name) => name.startsWith(`${whole}-`)).map((name) => `${selector}: ${name}`);
      });
    }),
  );
  expect(undone).toEqual([]);
});
