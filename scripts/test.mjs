// `npm test`: installs what the tests need, then runs every check. Arguments go to the test runner.

import { spawnSync } from "node:child_process";
import { existsSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { checkSources } from "./check.mjs";
import { fail, root } from "./common.mjs";

const isSound = await checkSources();
installBrowser();
// Tests that start the program would otherwise all wait for it at once.
const { buildProgram } = await import("./build.mjs");
await buildProgram().catch((error) => console.error(error.message));

const report = join(tmpdir(), `zelk-tests-${process.pid}.json`);
const { status } = spawnSync(
  join(root, "node_modules/.bin/vitest"),
  ["run", "--reporter=default", "--reporter=json", `--outputFile.json=${report}`, ...process.argv.slice(2)],
  { cwd: root, stdio: "inherit" },
);
if (existsSync(report)) {
  const { numPassedTests, numFailedTests, numPendingTests } = JSON.parse(readFileSync(report, "utf8"));
  rmSync(report);
  console.log(`${numPassedTests} passed, ${numFailedTests} failed, ${numPendingTests} skipped`);
}
if (!isSound) fail("Format, lint or types have faults: see the top.");
process.exit(status ?? 1);

function installBrowser() {
  const packages = [
    ["chromium", "chromium"],
    ["gcc", "gcc"],
    ["fc-list", "fontconfig"],
    ["ip", "iproute2"],
    ["pgrep", "procps"],
  ]
    .filter(([program]) => spawnSync("which", [program]).status !== 0)
    .map(([, name]) => name);
  if (packages.length === 0) return;
  const command = `apt-get install ${packages.join(" ")}`;
  const isDebian = spawnSync("which", ["apt-get"]).status === 0;
  if (!isDebian || process.getuid() !== 0)
    fail(
      `The tests need ${packages.join(" and ")}. Install with: ${isDebian ? `sudo ${command}` : "your system's packages"}`,
    );
  console.log(`Installing ${packages.join(" and ")}…`);
  const options = {
    stdio: ["ignore", "ignore", "inherit"],
    env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" },
  };
  spawnSync("apt-get", ["update", "-qq"], options);
  if (
    spawnSync("apt-get", ["install", "-y", "-qq", "-o", "DPkg::Lock::Timeout=600", ...packages], options)
      .status !== 0
  )
    fail(`Installing failed. Try it by hand: ${command}`);
}
