// Builds the page and the host into dist/<fingerprint of the sources>. What is there needs no second build,
// several builds can run side by side, and a program that runs keeps its files.

import { createHash } from "node:crypto";
import { existsSync, mkdirSync, readdirSync, renameSync, rmSync, statSync } from "node:fs";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { root } from "./common.mjs";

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
  // Tests start builds too, and their own setting would bring React's slow development version.
  const { NODE_ENV } = process.env;
  process.env.NODE_ENV = "production";
  const { build } = await import("vite");
  const settings = { root, logLevel: "error" };
  await Promise.all([
    build({
      ...settings,
      configFile: join(root, "vite.config.ts"),
      build: { outDir: join(unfinished, "page") },
    }),
    build({
      ...settings,
      configFile: join(root, "host/vite.config.ts"),
      build: { outDir: join(unfinished, "host") },
    }),
  ]);
  // The first run of the tests would be another one than the next.
  if (NODE_ENV === undefined) delete process.env.NODE_ENV;
  else process.env.NODE_ENV = NODE_ENV;
  try {
    renameSync(unfinished, folder);
  } catch (error) {
    // Another build was quicker with the same sources.
    if (!existsSync(folder)) throw error;
    rmSync(unfinished, { recursive: true });
  }
  removeOldBuilds();
  console.log(`Built in ${((performance.now() - start) / 1000).toFixed(1)} s`);
  return folder;
}

/** The built host's module. */
export async function importHost() {
  return import(pathToFileURL(join(await buildProgram(), "host/main.mjs")).href);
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

function removeOldBuilds() {
  mkdirSync(join(root, "dist"), { recursive: true });
  const builds = readdirSync(join(root, "dist"))
    .map((name) => ({ path: join(root, "dist", name), time: statSync(join(root, "dist", name)).mtimeMs }))
    .sort((a, b) => b.time - a.time);
  for (const { path } of builds.slice(keptBuilds)) rmSync(path, { recursive: true, force: true });
}
