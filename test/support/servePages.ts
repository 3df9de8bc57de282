import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createServer } from "vite";

export interface PageServer {
  /** The address of an HTML file of the repository. */
  readonly address: (file: string) => string;
  readonly close: () => Promise<void>;
}

/** Serves views straight from their sources, without the host. */
export async function servePages(): Promise<PageServer> {
  // Servers that prepare dependencies in one folder at the same time disturb each other.
  const cacheDir = mkdtempSync(join(tmpdir(), "zelk-pages-"));
  const server = await createServer({
    cacheDir,
    logLevel: "error",
    // A dependency that is only found while a page loads would stop that page.
    optimizeDeps: { entries: ["gallery.html", "test/**/*.html"] },
    server: { host: "127.0.0.1", port: 0, hmr: false },
  });
  await server.listen();
  return {
    address: (file) => new URL(file, server.resolvedUrls!.local[0]).href,
    close: async () => {
      await server.close();
      rmSync(cacheDir, { recursive: true, force: true });
    },
  };
}
