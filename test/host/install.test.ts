/*
 * Runs the install script in a throwaway folder against a shell script that plays npm, then checks
 * the folder, the lock file and the printed text. Each test gets a new folder with copies of the
 * scripts, a lock file and that npm, which is found because its directory comes first in PATH.
 * `install` starts a Node.js process for each run, so only the files carry anything from one run
 * to the next. The shell fragment handed to it runs halfway through npm's work, which is how a
 * test brings about a crash or a failure at that point.
 */
import { spawnSync } from "node:child_process";
import {
  chmodSync,
  cpSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { afterEach, beforeEach, expect, it } from "vitest";

// A program with two packages, and a small npm with the habits of those that come with Node.js 20 to 24.

let folder = "";
const path = (name: string) => join(folder, name);
const read = (name: string) => readFileSync(path(name), "utf8");

/** For a system of this kind with another C library: only the last mark says so. */
const foreign = {
  version: "1.0.0",
  optional: true,
  os: [process.platform],
  cpu: [process.arch],
  libc: ["other"],
};
const lock = JSON.stringify({
  packages: {
    "node_modules/one": { version: "1.0.0" },
    "node_modules/two": { version: "1.0.0" },
    "node_modules/foreign": foreign,
  },
});
/**
 * The same text without the last mark. The replacement relies on JSON.stringify putting in no
 * spaces and on `libc` not being the first key, so that the comma before it goes too.
 */
const spoiltLock = lock.replace(',"libc":["other"]', "");

/**
 * It leaves a `one` that exists alone, so a half-written one would stay half. An `exit` in
 * MEANWHILE ends the script before `two` and both lock files are written.
 */
const npm = `#!/bin/sh
if ! [ -d node_modules/one ]; then
  mkdir -p node_modules/one
  echo whole > node_modules/one/index.js
fi
eval "$MEANWHILE"
mkdir node_modules/two
echo '${spoiltLock}' > package-lock.json
echo '{"packages":{"node_modules/one":{"version":"1.0.0"},"node_modules/two":{"version":"1.0.0"}}}' > node_modules/.package-lock.json
`;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "zelk-install-"));
  mkdirSync(path("scripts"));
  mkdirSync(path("bin"));
  for (const name of ["install.mjs", "common.mjs"])
    cpSync(join(import.meta.dirname, "../../scripts", name), path(`scripts/${name}`));
  writeFileSync(path("package.json"), "{}");
  writeFileSync(path("package-lock.json"), lock);
  writeFileSync(path("bin/npm"), npm);
  chmodSync(path("bin/npm"), 0o700);
});
afterEach(() => rmSync(folder, { recursive: true }));

/** Installs while something happens to npm; gives what the user reads. */
function install(meanwhile = "true", root = folder): string {
  const script = `(await import("${pathToFileURL(join(root, "scripts/install.mjs"))}")).installPackages()`;
  const env = { ...process.env, PATH: `${path("bin")}:${process.env.PATH}`, MEANWHILE: meanwhile };
  const { stdout, stderr } = spawnSync(process.execPath, ["--input-type=module", "-e", script], {
    env,
    encoding: "utf8",
  });
  // All of stdout comes before all of stderr here, whatever the order in time.
  return stdout + stderr;
}

const packages = () =>
  readdirSync(path("node_modules"))
    .filter((name) => !name.startsWith("."))
    .sort();
/**
 * The dot at the end of the prefix keeps `node_modules` itself out of the list.
 */
const leftovers = () => readdirSync(folder).filter((name) => name.startsWith("node_modules."));

it("installs once, and leaves the lock file as it was", () => {
  expect(install()).toBe("Installing packages…\n");
  expect(packages()).toEqual(["one", "two"]);
  expect(read("package-lock.json")).toBe(lock);
  expect(install()).toBe("");
});

it("an installation that was interrupted leaves no half package to the next one", () => {
  // `$PPID` is the process that started npm. Killed with -9 it can't tidy up, and `exit 1` keeps
  // npm from going on without it.
  install("echo half > node_modules/one/index.js; kill -9 $PPID; exit 1");
  expect(leftovers()).toHaveLength(1);
  expect(install()).toBe("Installing packages…\n");
  expect(read("node_modules/one/index.js")).toBe("whole\n");
  expect(leftovers()).toEqual([]);
});

it("says so when npm ends without the packages, whether it calls that a failure or not, and keeps those there are", () => {
  install();
  rmSync(path("node_modules/two"), { recursive: true });
  // With `exit 0` npm reports success without having made `two`, so its exit code alone can't
  // decide.
  for (const end of ["exit 0", "exit 1"]) expect(install(end)).toContain("couldn't be installed");
  expect(packages()).toEqual(["one"]);
  expect(leftovers()).toEqual([]);
});

it("gives back the marks that npm took out of the lock file, and changes nothing else in it", () => {
  const git = (...args: string[]) =>
    spawnSync("git", ["-c", "user.name=a", "-c", "user.email=a@b.c", ...args], { cwd: folder });
  git("init");
  git("add", "package-lock.json");
  git("commit", "-m", "First");
  // Not even written anew: builds go by its time, and it may be in a folder that can only be read.
  utimesSync(path("package-lock.json"), 1, 1);
  install();
  // utimesSync takes seconds and mtimeMs gives milliseconds, so 1 is read as 1000. A write would
  // have set the present time.
  expect(statSync(path("package-lock.json")).mtimeMs).toBe(1000);
  writeFileSync(path("package-lock.json"), spoiltLock);
  // No package is missing, so nothing is installed or printed, yet the lock file is still put
  // right.
  expect(install()).toBe("");
  expect(read("package-lock.json")).toBe(lock);
  // Only the first match is replaced, so `one` goes to 1.0.1 while `two` stays. Now more than the
  // marks differs from the committed file, and it must stay as it is.
  const wanted = spoiltLock.replace("1.0.0", "1.0.1");
  writeFileSync(path("package-lock.json"), wanted);
  install();
  expect(read("package-lock.json")).toBe(wanted);
});

it("says so before it installs anything in a folder in which the build tool can't work", () => {
  const odd = path("in C#");
  cpSync(path("scripts"), join(odd, "scripts"), { recursive: true });
  // Without the `m` flag the pattern spans the whole output, so a line about installing before it
  // would fail the test.
  expect(install("true", odd)).toMatch(/^Zelk can't be built .*in C#\n$/);
});
