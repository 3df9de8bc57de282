// node buildPage.mjs FILE FOLDER: builds an HTML file of the repository as the program itself is built, and alone: what
// pages share would otherwise be cut into hundreds of small files, which takes the browser longer than all the rest.

import { join } from "node:path";
import { build } from "vite";

const [page, outDir] = process.argv.slice(2);
const root = join(import.meta.dirname, "../..");
const onlyPage = {
  name: "only-page",
  config: ({ build }) => {
    build.rolldownOptions.input = page;
  },
};

await build({
  root,
  configFile: join(root, "vite.config.ts"),
  logLevel: "error",
  plugins: [onlyPage],
  build: { outDir, emptyOutDir: false, minify: false },
});
