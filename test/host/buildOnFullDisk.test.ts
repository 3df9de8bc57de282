/*
 * Starts the program where a build finds only 2 MB of room, and compares its output with and
 * without an earlier build to fall back on. The small disk lies over `dist` in a mount namespace
 * of its own, so the builds already there stay untouched.
 */
import { execFile, spawnSync } from "node:child_process";
import { join } from "node:path";
import { promisify } from "node:util";
import { expect, it } from "vitest";

const root = join(import.meta.dirname, "../..");
const run = promisify(execFile);

/** As `npm start`, with room for 2 MB of builds; `before` runs in their folder. */
async function startWithoutRoom(before: string): Promise<readonly string[]> {
  // `ls` comes last and gives the exit status, so a start that fails still hands over its lines
  // instead of rejecting.
  const script = `mkdir -p dist && mount -t tmpfs -o size=2m none dist && cd dist && ${before}; cd .. &&
    node scripts/start.mjs --no-window 2>&1; ls dist`;
  const { stdout } = await run("unshare", ["-rm", "sh", "-c", script], { cwd: root });
  return stdout.trim().split("\n");
}

const mount = ["mount", "-t", "tmpfs", "none", "/mnt"];
const mayMount = spawnSync("unshare", ["-rm", ...mount]).status === 0;

it.runIf(mayMount)(
  "without room for a new build it starts with the last one, or says why it can't, and leaves nothing half-made",
  async () => {
    const sentence = "The disk is full: there is no room to build the program.";
    // `ls` adds no line for an empty folder.
    expect(await startWithoutRoom("true")).toEqual([sentence]);
    const lastBuild =
      "mkdir -p last/host && echo 'export const main = () => console.log(\"Hello\")' > last/host/main.mjs";
    expect(await startWithoutRoom(lastBuild)).toEqual([
      "The disk is full: this is the program as it was last built, without what is new.",
      "Hello",
      "last",
    ]);
  },
);
