// Builds the page and the host into dist/<fingerprint of the sources>. What is there needs no second build,
// several builds can run side by side, and a program that runs keeps its files.

import { fork } from "node:child_process";
import { createHash } from "node:crypto";
import { once } from "node:events";
import { existsSync, readdirSync, renameSync, rmSync, statSync } from "node:fs";
import { extname, join } from "node:path";
import { pathToFileURL } from "node:url";
import { fail, notYours, root } from "./common.mjs";

const sources = [
  "src",
  "host",
  "protocol",
  "simulator",
  "public",
  "scripts",
  "index.html",
  "gallery.html",
  "vite.config.ts",
];
const keptBuilds = 8;

/** The folder of the build, with "page" and "host" in it. */
export async function buildProgram() {
  await import("./generateTdTypes.mjs");
  const folder = join(root, "dist", fingerprint());
  if (existsSync(folder)) return folder;

  const start = performance.now();
  const unfinished = `${folder}.${process.pid}`;
  try {
    await buildInto(unfinished);
    renameSync(unfinished, folder);
  } catch (error) {
    rmSync(unfinished, { recursive: true, force: true });
    // Another build may have been quicker with the same sources.
    if (!existsSync(folder)) throw error;
  }
  for (const path of presentBuilds().slice(keptBuilds)) rmSync(path, { recursive: true, force: true });
  console.log(`Built in ${((performance.now() - start) / 1000).toFixed(1)} s`);
  return folder;
}

/** In a process of its own: the build tool would stay in the program's memory, and takes more of it than all the rest. */
async function buildInto(folder) {
  const tool = fork(join(root, "scripts/buildTool.mjs"), [folder], {
    execArgv: [],
    serialization: "advanced",
    // Tests start builds too, and their own setting would bring React's slow development version.
    env: { ...process.env, NODE_ENV: "production" },
  });
  let failure;
  tool.once("message", (error) => {
    failure = error;
  });
  // Its last words may come after its end.
  const [[code, signal]] = await Promise.all([once(tool, "exit"), once(tool, "disconnect")]);
  if (code !== 0) throw failure ?? new Error(`The build tool ended with ${signal ?? code}`);
}

/** The built host's module. Without room for a new build, the last one serves. */
export async function importHost() {
  const folder = await buildProgram().catch(lastBuildIfFull);
  return import(pathToFileURL(join(folder, "host/main.mjs")).href);
}

function lastBuildIfFull(error) {
  if (/EACCES|EPERM|EROFS/.test(error)) fail(`Zelk can't be built. ${notYours}`);
  // The build tool puts its own words around the system's.
  if (!/ENOSPC|EDQUOT|no space left|quota exceeded/i.test(error)) throw error;
  const last = presentBuilds().find((path) => existsSync(join(path, "host/main.mjs")) && !extname(path));
  if (!last) fail("The disk is full: there is no room to build the program.");
  console.log("The disk is full: this is the program as it was last built, without what is new.");
  return last;
}

function fingerprint() {
  const hash = createHash("sha1");
  const add = (path) => {
    const info = statSync(join(root, path));
    if (info.isDirectory()) for (const name of readdirSync(join(root, path)).sort()) add(`${path}/${name}`);
    else if (!/\.test\.tsx?$/.test(path)) hash.update(`${path} ${info.size} ${info.mtimeMs}\n`);
  };
  for (const path of [...sources, "package-lock.json"]) add(path);
  return hash.digest("hex").slice(0, 12);
}

/** The latest first; those that aren't finished bear the number of their process. */
function presentBuilds() {
  const dist = join(root, "dist");
  if (!existsSync(dist)) return [];
  return readdirSync(dist)
    .map((name) => ({ path: join(dist, name), time: statSync(join(dist, name)).mtimeMs }))
    .sort((a, b) => b.time - a.time)
    .map(({ path }) => path);
}
