// Installs the packages that package-lock.json names, when some are missing.

import { spawnSync } from "node:child_process";
import {
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statfsSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
import { fail, notYours, root } from "./common.mjs";

const lockFile = join(root, "package-lock.json");
/** What the packages take, and npm's copy of what it downloaded. */
const neededMegabytes = 550;

export function installPackages() {
  checkNode();
  checkPath();
  if (isComplete(root)) return;
  restoreLockFile();
  if (isComplete(root)) return;
  console.log("Installing packages…");
  // In a folder of its own: so npm leaves package-lock.json alone, several starts can install side by side, and one
  // that is interrupted leaves no half packages, which npm would take for whole ones.
  const unfinished = join(root, `node_modules.${process.pid}`);
  let hurdle = "";
  try {
    removeAbandoned();
    hurdle = likelyHurdle();
    mkdirSync(unfinished);
    for (const name of ["package.json", "package-lock.json", ".npmrc"])
      if (existsSync(join(root, name))) cpSync(join(root, name), join(unfinished, name));
    if (runNpm(unfinished) && isComplete(unfinished)) {
      // Another start may have been quicker, and works with its packages now.
      if (!isComplete(root)) takeOver(unfinished);
      hurdle = "";
    }
  } catch (error) {
    const isReadOnly = ["EACCES", "EPERM", "EROFS"].includes(error.code);
    hurdle = isReadOnly ? notYours : error.message;
  }
  discard(unfinished);
  if (hurdle) fail(`The packages couldn't be installed. ${hurdle}`);
}

/** Without a network, some versions of npm speak of a fault of their own; on a full disk, of success. */
function likelyHurdle() {
  const { bavail, bsize } = statfsSync(root);
  const megabytes = Math.floor((bavail * bsize) / 1e6);
  return megabytes < neededMegabytes
    ? `They take about ${neededMegabytes} MB, and the disk has room for ${megabytes} MB.`
    : "If npm names no reason, or a fault of its own, the connection to the internet failed: start again once it works.";
}

function runNpm(folder) {
  const args = [
    "install",
    // The build needs all packages, in the versions and places it knows, whatever the user has set for other programs.
    "--include=dev",
    "--include=optional",
    "--package-lock",
    "--install-strategy=hoisted",
    "--bin-links",
    "--no-audit",
    "--no-fund",
    "--loglevel=error",
    // Without a network it says so after seconds, and soon when the line falls silent.
    "--fetch-retry-mintimeout=1000",
    "--fetch-retry-maxtimeout=3000",
    "--fetch-timeout=30000",
  ];
  return spawnSync("npm", args, { cwd: folder, stdio: "inherit" }).status === 0;
}

function takeOver(folder) {
  const packages = join(root, "node_modules");
  if (existsSync(packages)) renameSync(packages, join(folder, "replaced"));
  renameSync(join(folder, "node_modules"), packages);
}

/** What interrupted installations left. */
function removeAbandoned() {
  for (const name of readdirSync(root)) {
    const pid = Number(/^node_modules\.(\d+)$/.exec(name)?.[1]);
    // The system gives numbers anew, in containers soon the same ones.
    if (pid && (pid === process.pid || !isRunning(pid))) discard(join(root, name));
  }
}

function discard(folder) {
  try {
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
  } catch {
    // An npm that was left alone may still write there. The next installation tries again.
  }
}

function isRunning(pid) {
  try {
    return process.kill(pid, 0);
  } catch (error) {
    return error.code === "EPERM";
  }
}

/** Some versions of npm take a few marks out of it. Git then refuses to pull, and packages seem to be missing. */
function restoreLockFile() {
  const { stdout } = spawnSync("git", ["show", "HEAD:./package-lock.json"], { cwd: root, encoding: "utf8" });
  const present = readFileSync(lockFile, "utf8");
  if (stdout && stdout !== present && withoutMarks(stdout) === withoutMarks(present))
    writeFileSync(lockFile, stdout);
}

function withoutMarks(text) {
  const isMark = (key) => key === "libc" || key === "peer";
  return JSON.stringify(JSON.parse(text, (key, value) => (isMark(key) ? undefined : value)));
}

/** The build tool fails on older ones without saying why. */
function checkNode() {
  const [major, minor] = process.versions.node.split(".").map(Number);
  if (major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19)) return;
  fail(`Zelk needs Node.js 20.19, 22.12 or newer. This is ${process.versions.node}.`);
}

/** The build tool takes what follows the first two for a part of an address, and the third for a gap to be filled. */
function checkPath() {
  const sign = /[#?*]/.exec(root)?.[0];
  if (sign) fail(`Zelk can't be built in a folder with "${sign}" in its path. Rename or move it: ${root}`);
}

/** Whether the folder has all packages, and each whole. */
function isComplete(folder) {
  const wanted = packagesOf(lockFile);
  const present = packagesOf(join(folder, "node_modules/.package-lock.json"));
  return Object.entries(wanted).every(([path, wish]) => {
    if (path === "" || (wish.optional && !isForThisMachine(wish))) return true;
    return present[path]?.version === wish.version && existsSync(join(folder, path));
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
    return JSON.parse(readFileSync(file, "utf8")).packages;
  } catch {
    return {};
  }
}
