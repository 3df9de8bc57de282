// `npm test`: installs what the tests need, then runs every check. Arguments go to the test runner.

import { spawnSync } from "node:child_process";
import { checkSources } from "./check.mjs";
import { fail } from "./common.mjs";

/** More failures than these are no accident. */
const mostSecondTries = 10;

installBrowser();
const isSound = await checkSources();
// Tests that start the program would otherwise all wait for it at once.
const { buildProgram } = await import("./build.mjs");
await buildProgram().catch((error) => console.error(error.message));

const { createVitest, parseCLI } = await import("vitest/node");
const { filter, options } = parseCLI(["vitest", "run", ...process.argv.slice(2)]);
const vitest = await createVitest("test", options);
const failed = (await vitest.start(filter)).testModules.filter((file) => !file.ok());
const unsteady = failed.length <= mostSecondTries ? await tryAgain(failed) : [];
const counts = { passed: 0, failed: 0, skipped: 0 };
for (const file of vitest.state.getTestModules()) {
  const states = [...file.children.allTests()].map((test) => test.result().state);
  // A file that can't even be loaded has no tests that could fail.
  if (!file.ok() && !states.includes("failed")) states.push("failed");
  for (const state of states) counts[state] += 1;
}
await vitest.close();

if (unsteady.length > 0) console.log(`Failed among the others, and passed alone:\n${unsteady.join("\n")}`);
console.log(`${counts.passed} passed, ${counts.failed} failed, ${counts.skipped} skipped`);
if (!isSound) fail("Format, lint or types have faults: see the top.");
process.exit(process.exitCode);

/** Runs each file by itself, without the load that the others make; gives the tests that pass then. */
async function tryAgain(files) {
  if (files.length === 0) return [];
  // Errors outside of all tests have no file that could be tried again.
  const hasLooseErrors = vitest.state.getUnhandledErrors().length > 0;
  process.exitCode = hasLooseErrors ? 1 : undefined;
  const unsteady = [];
  for (const file of files) {
    const names = [...file.children.allTests("failed")].map((test) => test.fullName);
    console.log(`\nOnce more, alone: ${file.relativeModuleId}`);
    const { testModules } = await vitest.runTestSpecifications([file.toTestSpecification()]);
    if (testModules.find(({ id }) => id === file.id)?.ok())
      unsteady.push(`  ${file.relativeModuleId}: ${names.join("; ") || "its preparation"}`);
  }
  return unsteady;
}

function installBrowser() {
  const packages = [
    ["chromium", "chromium"],
    ["gcc", "gcc"],
    ["fc-list", "fontconfig"],
    ["ip", "iproute2"],
    ["pgrep", "procps"],
    ["Xvfb", "xvfb"],
    ["openbox", "openbox"],
    ["xdotool", "xdotool"],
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
  // Without a network it should say so soon.
  const patience = [
    "-o",
    "DPkg::Lock::Timeout=600",
    "-o",
    "Acquire::Retries=0",
    "-o",
    "Acquire::http::Timeout=20",
  ];
  spawnSync("apt-get", ["update", "-qq", ...patience], options);
  if (spawnSync("apt-get", ["install", "-y", "-qq", ...patience, ...packages], options).status !== 0)
    fail(`Installing failed. Try it by hand: ${command}`);
}
