import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import type { Plugin } from "vite";

const iconLine = /export \{ default as (\w+) \} from "([^"]+\.svg)\?raw";/g;

/** Puts the icons' drawings into the one module that lists them, in place of a request for each. */
export function inlineIcons(): Plugin {
  const { resolve } = createRequire(import.meta.url);
  return {
    name: "inline-icons",
    enforce: "pre",
    transform: {
      filter: { id: /components\/icons\/glyphs\.ts$/ },
      handler: (code) =>
        code.replace(iconLine, (_, name, file) => {
          const drawing = readFileSync(resolve(file), "utf8").trim();
          return `export const ${name} = ${JSON.stringify(drawing)};`;
        }),
    },
  };
}
