import { spawnSync } from "node:child_process";
import { join } from "node:path";
import { measureInPage } from "./measureInPage.ts";
import { format, median, type Result } from "./Result.ts";

const count = 100_000;

/** How many requests a second the library answers: to our page, and to a Node program with `tdl`. */
export default async function requests(): Promise<Result[]> {
  const ours = perSecond(await measureInPage<number[]>("requests.ts", { simulator: null }));
  const script = join(import.meta.dirname, "requestsWithTdl.mjs");
  const theirs = perSecond(JSON.parse(spawnSync(process.execPath, [script], { encoding: "utf8" }).stdout));
  return [
    { what: "from the page", value: format(ours, "answers/s") },
    { what: "by tdl in Node", value: format(theirs, "answers/s") },
    { what: "ratio", value: (ours / theirs).toFixed(1), target: "at least 5" },
  ];
}

function perSecond(times: readonly number[]): number {
  return (count / median(times)) * 1000;
}
