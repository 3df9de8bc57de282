import { readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { build } from "vite";

/**
 * Opens the program's address with another script in place of the program's own, so that a test can use
 * single modules in a real page, with the host and its security policy around them.
 */
export async function openWithScript(page: Page, address: string, source: string): Promise<void> {
  const script = await bundlePageScript(source);
  await page.route("**/assets/index-*.js", (route) =>
    route.fulfill({ contentType: "text/javascript", body: script }),
  );
  await page.goto(address);
}

async function bundlePageScript(source: string): Promise<string> {
  const folder = join(import.meta.dirname, `../../dist/script-${process.pid}`);
  await build({
    configFile: false,
    logLevel: "error",
    publicDir: false,
    build: {
      outDir: folder,
      target: "chrome120",
      rolldownOptions: { input: source, output: { entryFileNames: "script.js", codeSplitting: false } },
    },
  });
  const script = readFileSync(join(folder, "script.js"), "utf8");
  rmSync(folder, { recursive: true });
  return script;
}
