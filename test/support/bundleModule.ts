import { join } from "node:path";
import { build } from "vite";

/** Turns a TypeScript module into a file that a process of its own can run; gives the file's path. */
export async function bundleModule(source: string, folder: string): Promise<string> {
  await build({
    configFile: false,
    logLevel: "error",
    publicDir: false,
    build: {
      ssr: true,
      outDir: folder,
      emptyOutDir: false,
      rolldownOptions: { input: source, output: { entryFileNames: "bundled.mjs" } },
    },
  });
  return join(folder, "bundled.mjs");
}
