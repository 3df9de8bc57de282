/*
 * Runs the start script and the build in child processes, each over an empty disk of a chosen
 * size, and judges them by the lines they print. `unshare` gives the shell a mount namespace of
 * its own, so the disk covers `dist` for these commands alone and goes with them.
 */
import { execFile, spawnSync } from "node:child_process";
import { join } from "node:path";
import { promisify } from "node:util";
import { expect, it } from "vitest";

const root = join(import.meta.dirname, "../..");
const run = promisify(execFile);

/** Runs the commands while builds have a disk of their own, so that there is none yet; gives the lines that they wrote. */
async function onNewDisk(megabytes: number, commands: string): Promise<readonly string[]> {
  const script = `mkdir -p dist && mount -t tmpfs -o size=${megabytes}m none dist && ${commands}`;
  const { stdout } = await run("unshare", ["-rm", "sh", "-c", script], { cwd: root });
  return stdout.trim().split("\n");
}

const mount = ["mount", "-t", "tmpfs", "none", "/mnt"];
/**
 * Tried out once, because a system may forbid such mounts; the tests are then skipped.
 */
const mayMount = spawnSync("unshare", ["-rm", ...mount]).status === 0;

it.runIf(mayMount)(
  "without room for a new build it starts with the last one, or says why it can't, and leaves nothing half-made",
  async () => {
    /** `before` runs in the folder of the builds. */
    const start = (before: string) =>
      onNewDisk(2, `cd dist && ${before}; cd .. && node scripts/start.mjs --no-window 2>&1; ls dist`);
    const sentence = "The disk is full: there is no room to build the program.";
    expect(await start("true")).toEqual([sentence]);
    const lastBuild =
      "mkdir -p last/host && echo 'export const main = () => console.log(\"Hello\")' > last/host/main.mjs";
    // The last line comes from `ls`: beside the old build no half-made one is left.
    expect(await start(lastBuild)).toEqual([
      "The disk is full: this is the program as it was last built, without what is new.",
      "Hello",
      "last",
    ]);
  },
);

it.runIf(mayMount)("a start that builds keeps nothing of the build tool in its memory", async () => {
  const script = `
    await (await import("./scripts/build.mjs")).importHost();
    console.log((await import("node:fs")).readFileSync("/proc/self/status", "utf8"));`;
  // The script stands in single quotes for the shell, so it may contain none.
  const lines = await onNewDisk(500, `node --input-type=module -e '${script}'`);
  expect(lines[0]).toMatch(/^Built in/);
  // The peak of this one process, so memory already given back counts too. Without that line it is
  // NaN, and the test fails.
  const mostKilobytes = Number(/^VmHWM:\s+(\d+)/m.exec(lines.join("\n"))?.[1]);
  expect(mostKilobytes).toBeLessThan(200_000);
});
