// Installs the packages that package-lock.json names, when some are missing.

import { spawnSync } from "node:child_process";
import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { fail, root } from "./common.mjs";

export function installPackages() {
  checkNode();
  if (isComplete()) return;
  console.log("Installing packages…");
  // The build needs the development packages, whatever the environment says.
  const { status, error } = spawnSync(
    "npm",
    [
      "install",
      "--include=dev",
      "--no-audit",
      "--no-fund",
      "--loglevel=error",
      // Without a network it says so after seconds.
      "--fetch-retry-mintimeout=1000",
      "--fetch-retry-maxtimeout=3000",
    ],
    {
      cwd: root,
      stdio: "inherit",
    },
  );
  if (error || status !== 0) fail("The packages couldn't be installed: npm says why above.");
}

/** The build tool fails on older ones without saying why. */
function checkNode() {
  const [major, minor] = process.versions.node.split(".").map(Number);
  if (major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19)) return;
  fail(`Zelk needs Node.js 20.19, 22.12 or newer. This is ${process.versions.node}.`);
}

function isComplete() {
  const wanted = packagesOf("package-lock.json");
  const present = packagesOf("node_modules/.package-lock.json");
  return Object.entries(wanted).every(([path, wish]) => {
    if (path === "" || (wish.optional && !isForThisMachine(wish))) return true;
    return present[path]?.version === wish.version && existsSync(join(root, path));
  });
}

/** Packages with compiled code, such as TDLib's, exist once for each system; npm installs only the fitting one. */
function isForThisMachine({ os, cpu, libc }) {
  if (!os?.includes(process.platform) || !cpu?.includes(process.arch)) return false;
  return !libc || libc.includes(ownLibc());
}

let libcName;

/** The report takes a while. */
function ownLibc() {
  libcName ??= process.report.getReport().header.glibcVersionRuntime ? "glibc" : "musl";
  return libcName;
}

function packagesOf(file) {
  try {
    return JSON.parse(readFileSync(join(root, file), "utf8")).packages;
  } catch {
    return {};
  }
}
