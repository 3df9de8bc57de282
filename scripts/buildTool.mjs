// Puts the page and the host into the folder that it is given, for build.mjs, which hears what went wrong.

import { join } from "node:path";
import { build } from "vite";
import { root } from "./common.mjs";

// Nobody waits for it any more.
process.on("disconnect", () => process.exit());

// Past its log level, it tells the users of slow machines which of its parts took long.
console.warn = () => {};

const buildPart = (name, configFile) =>
  build({
    root,
    // Whoever gets the error tells it.
    logLevel: "silent",
    configFile: join(root, configFile),
    build: { outDir: join(process.argv[2], name) },
  });
const parts = await Promise.allSettled([
  buildPart("page", "vite.config.ts"),
  buildPart("host", "host/vite.config.ts"),
]);
const failed = parts.find(({ status }) => status === "rejected");
if (failed) process.send(failed.reason, () => process.exit(1));
else process.exit();
