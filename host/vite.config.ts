import { cp } from "node:fs/promises";
import { join } from "node:path";
import { defineConfig } from "vite";

/** The host's processes, each from a file of its own; packages stay in node_modules. */
export default defineConfig({
  publicDir: false,
  ssr: { external: true },
  plugins: [
    {
      name: "samples",
      // The simulator finds them beside its code.
      writeBundle: ({ dir = "" }) =>
        cp(join(import.meta.dirname, "../simulator/media/samples"), join(dir, "samples"), {
          recursive: true,
        }),
    },
  ],
  build: {
    ssr: true,
    target: "node20",
    minify: false,
    reportCompressedSize: false,
    rolldownOptions: {
      input: {
        main: "host/main.ts",
        libraryProcess: "host/tdlib/libraryProcess.ts",
        receiveWorker: "host/tdlib/receiveWorker.mjs",
      },
      // All in one folder, so that each finds the others beside it.
      output: { entryFileNames: "[name].mjs", chunkFileNames: "[name]-[hash].mjs" },
    },
  },
});
