import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { Plugin } from "vite";

interface Package {
  readonly name: string;
  readonly version: string;
  readonly license?: string;
  readonly dependencies?: Readonly<Record<string, string>>;
}

const root = join(import.meta.dirname, "..");

/** Adds the licence of every package that the program is built from to the document that lists them. */
export function licenseTexts(): Plugin {
  return {
    name: "license-texts",
    enforce: "pre",
    load: {
      filter: { id: /open_source_licenses\.md\?raw$/ },
      handler: (id) => {
        const introduction = readFileSync(id.replace("?raw", ""), "utf8").trim();
        return `export default ${JSON.stringify([introduction, ...allLicenses()].join("\n\n"))}`;
      },
    },
  };
}

function allLicenses(): string[] {
  const found = new Map<string, string>();
  const add = (name: string) => {
    if (found.has(name)) return;
    const folder = join(root, "node_modules", name);
    const info = read(join(folder, "package.json"));
    found.set(name, `${name} ${info.version} (${info.license ?? "licence below"})\n\n${licenseIn(folder)}`);
    for (const dependency of Object.keys(info.dependencies ?? {})) add(dependency);
  };
  const program = read(join(root, "package.json"));
  for (const name of [...Object.keys(program.dependencies ?? {}), "@phosphor-icons/core"]) add(name);
  return [...found].sort(([a], [b]) => a.localeCompare(b)).map(([, text]) => text);
}

function read(file: string): Package {
  return JSON.parse(readFileSync(file, "utf8"));
}

function licenseIn(folder: string): string {
  const files = readdirSync(folder).filter((name) => /^(licen[cs]e|copying|notice)/i.test(name));
  return files.map((name) => withoutHardBreaks(readFileSync(join(folder, name), "utf8").trim())).join("\n\n");
}

/** Lines that were broken for a page of their own width go on; lists and notes of copyright keep theirs. */
function withoutHardBreaks(text: string): string {
  return text.replace(/(?<=^.{50,}[^\s-])[ \t]*\r?\n(?=[^\s\d*•-])(?!copyright)/gim, " ");
}
