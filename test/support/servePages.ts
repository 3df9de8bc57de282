import { execFile } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { type Plugin, preview } from "vite";

interface PageServer {
  /** The address of an HTML file of the repository. */
  readonly address: (file: string) => string;
  readonly close: () => Promise<void>;
}

const root = join(import.meta.dirname, "../..");
const run = promisify(execFile);

/** Serves every page that shows views without the host. Each is built when it is first asked for. */
export async function servePages(): Promise<PageServer> {
  const outDir = mkdtempSync(join(tmpdir(), "zelk-pages-"));
  const server = await preview({
    root,
    configFile: false,
    logLevel: "error",
    plugins: [buildWhenAsked(outDir)],
    build: { outDir },
    // A page that is loaded anew has its files already.
    preview: { host: "127.0.0.1", port: 0, headers: { "cache-control": "max-age=3600" } },
  });
  return {
    address: (file) => new URL(file, server.resolvedUrls!.local[0]).href,
    close: async () => {
      await server.close();
      rmSync(outDir, { recursive: true, force: true });
    },
  };
}

function buildWhenAsked(outDir: string): Plugin {
  const builds = new Map<string, Promise<unknown>>();
  return {
    name: "build-when-asked",
    configurePreviewServer: ({ middlewares }) => {
      middlewares.use(({ url = "", headers }, _response, next) => {
        // Packing and unpacking takes longer than sending it to the same machine.
        delete headers["accept-encoding"];
        const page = /^\/(.+\.html)(\?|$)/.exec(url)?.[1];
        if (!page) return next();
        if (!builds.has(page)) builds.set(page, buildPage(page, outDir));
        builds.get(page)!.then(() => next(), next);
      });
    },
  };
}

/** In a process of its own: the test runner's setting would bring React's slow development version. */
function buildPage(page: string, outDir: string): Promise<unknown> {
  const script = join(import.meta.dirname, "buildPage.mjs");
  const env = { ...process.env, NODE_ENV: "production" };
  return run(process.execPath, [script, page, outDir], { env });
}
