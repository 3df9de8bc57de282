import { mkdtempSync, rmSync } from "node:fs";
import { readdir } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { build, preview } from "vite";

interface PageServer {
  /** The address of an HTML file of the repository. */
  readonly address: (file: string) => string;
  readonly close: () => Promise<void>;
}

const root = join(import.meta.dirname, "../..");

/** Builds every page that shows views without the host, as the program itself is built, and serves them. */
export async function servePages(): Promise<PageServer> {
  const outDir = mkdtempSync(join(tmpdir(), "zelk-pages-"));
  const { NODE_ENV } = process.env;
  // The test runner's own setting would bring React's slow development version.
  process.env.NODE_ENV = "production";
  try {
    const input = ["gallery.html", ...(await pagesIn("src")), ...(await pagesIn("test"))];
    await build({
      root,
      configFile: join(root, "vite.config.ts"),
      logLevel: "error",
      build: { outDir, emptyOutDir: true, minify: false, rolldownOptions: { input } },
    });
  } finally {
    if (NODE_ENV) process.env.NODE_ENV = NODE_ENV;
  }
  const server = await preview({
    root,
    configFile: false,
    logLevel: "error",
    build: { outDir },
    preview: { host: "127.0.0.1", port: 0 },
  });
  return {
    address: (file) => new URL(file, server.resolvedUrls!.local[0]).href,
    close: async () => {
      await server.close();
      rmSync(outDir, { recursive: true, force: true });
    },
  };
}

async function pagesIn(folder: string): Promise<string[]> {
  const names = await readdir(join(root, folder), { recursive: true });
  return names.filter((name) => name.endsWith(".html")).map((name) => `${folder}/${name}`);
}
