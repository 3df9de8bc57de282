import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { build, preview } from "vite";

export interface BuiltPage {
  readonly address: string;
  readonly close: () => Promise<void>;
}

/** Builds an HTML file of the repository with all it needs: for pages that load most of the program, again and again. */
export async function serveBuiltPage(file: string): Promise<BuiltPage> {
  const outDir = mkdtempSync(join(tmpdir(), "zelk-page-"));
  await build({
    logLevel: "error",
    publicDir: false,
    build: { outDir, emptyOutDir: true, minify: false, rolldownOptions: { input: file } },
  });
  const server = await preview({
    logLevel: "error",
    build: { outDir },
    preview: { host: "127.0.0.1", port: 0 },
  });
  return {
    address: new URL(file, server.resolvedUrls!.local[0]).href,
    close: async () => {
      await server.close();
      rmSync(outDir, { recursive: true, force: true });
    },
  };
}
