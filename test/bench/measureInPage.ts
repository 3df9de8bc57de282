import { spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as delay } from "node:timers/promises";
import { build } from "vite";
import { findBrowser } from "../../host/window/browser.mjs";
import { type HostRunOptions, runHost } from "../support/runHost.ts";

const limitMs = 300_000;

/**
 * Runs a script from `page/` in the program's place, and gives what it reports (`page/report.ts`). Nothing
 * watches the browser meanwhile: the tools that steer one copy every message, and so change the result.
 */
export async function measureInPage<T>(script: string, options: HostRunOptions): Promise<T> {
  const folder = mkdtempSync(join(tmpdir(), "zelk-bench-"));
  const page = join(folder, "page");
  await buildPage(join(import.meta.dirname, "page", script), page);
  const host = await runHost({ ...options, environment: { ZELK_PAGE: page } });
  const browser = spawn(
    findBrowser(),
    [
      "--headless=new",
      "--disable-gpu",
      "--disable-background-networking",
      "--no-first-run",
      `--user-data-dir=${join(folder, "profile")}`,
      ...(process.getuid?.() === 0 ? ["--no-sandbox"] : []),
      host.address,
    ],
    { stdio: "ignore" },
  );
  const ended = once(browser, "exit");
  try {
    return await resultIn(join(host.data, "temporary/result.json"));
  } finally {
    browser.kill();
    await ended;
    await host.stop();
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
  }
}

async function buildPage(script: string, outDir: string): Promise<void> {
  // Measurements are loaded in development mode, and React's version for that keeps a record of every drawing.
  process.env.NODE_ENV = "production";
  await build({
    configFile: false,
    // The host serves the page below a path that it makes up.
    base: "./",
    logLevel: "error",
    publicDir: false,
    worker: { format: "es" },
    build: {
      outDir,
      emptyOutDir: true,
      target: "chrome120",
      rolldownOptions: { input: script, output: { entryFileNames: "script.js" } },
    },
  });
  writeFileSync(join(outDir, "index.html"), '<!doctype html><script type="module" src="script.js"></script>');
}

async function resultIn<T>(file: string): Promise<T> {
  for (const end = Date.now() + limitMs; Date.now() < end; await delay(100)) {
    if (!existsSync(file)) continue;
    const result = JSON.parse(readFileSync(file, "utf8"));
    if ("error" in result) throw new Error(result.error);
    return result.value;
  }
  throw new Error("The page reported nothing");
}
