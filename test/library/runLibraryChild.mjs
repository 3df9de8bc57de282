// Node can't start from TypeScript, and tests run without a build.
import { fileURLToPath } from "node:url";
import { runnerImport } from "vite";

const file = fileURLToPath(new URL("./libraryChild.ts", import.meta.url));
await runnerImport(file, { configFile: false, logLevel: "error" });
