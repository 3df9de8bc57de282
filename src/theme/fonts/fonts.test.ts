import { describe, expect, it } from "vitest";
import { buildSettings } from "../../../protocol/BuildSettings.ts";
import type { FileService } from "../../platform/Platform.ts";
import { WebServices } from "../../platform/WebServices.ts";
import { EmojiFontCatalog } from "./EmojiFontCatalog.ts";
import { parseEmojiFontManifest } from "./emojiFontManifest.ts";
import { codeFontChain, cssFontFamily, interfaceFontChain } from "./fontChains.ts";
import { webFamilyOf } from "./fontFamilies.ts";
import { WebFontLoader } from "./WebFontLoader.ts";

const manifestUrl = "https://fonts.example/manifest.json";

/** A machine with files in memory and a web of a few pages. */
function machine(pages: Record<string, string>) {
  const stored = new Map<string, Uint8Array>();
  const asked: string[] = [];
  const files = {
    applicationSupportDirectory: "/support",
    exists: async (path: string) => stored.has(path),
    list: async (directory: string) =>
      [...stored.keys()]
        .filter((path) => path.startsWith(`${directory}/`) && !path.slice(directory.length + 1).includes("/"))
        .map((path) => ({
          name: path.slice(directory.length + 1),
          isDirectory: false,
          size: 1,
          modifiedMs: 0,
        })),
    readBytes: async (path: string) => stored.get(path)!,
    readText: async (path: string) => new TextDecoder().decode(stored.get(path)),
    write: async (path: string, content: string | Uint8Array) => {
      stored.set(path, typeof content === "string" ? new TextEncoder().encode(content) : content);
    },
  } as Partial<FileService> as FileService;
  const http = new WebServices(async ({ url }) => {
    asked.push(url);
    const page = pages[url];
    return { status: page === undefined ? 404 : 200, bytes: new TextEncoder().encode(page) };
  });
  const registered: string[] = [];
  const register = async (family: string, bytes: Uint8Array, face?: FontFaceDescriptors) => {
    registered.push([family, face?.weight, new TextDecoder().decode(bytes)].join(" "));
  };
  const settings = {
    ...buildSettings,
    emojiFontManifestUrl: manifestUrl,
    webFontUrl: "https://css.example/css",
  };
  return { platform: { files, http, settings }, register, registered, stored, asked, pages };
}

describe("the emoji font manifest", () => {
  const entry = { key: "blob", label: "Blob", formats: { glyf: "https://f.example/a/blob.otf" } };

  it("takes the best usable format", () => {
    const formats = {
      colrv0: "https://f.example/c.ttf",
      glyf: "https://f.example/font",
      sbix: "http://f.example/s",
    };
    expect(parseEmojiFontManifest(JSON.stringify({ fonts: [{ ...entry, formats }] }))).toMatchObject([
      { url: "https://f.example/font", extension: "ttf" },
    ]);
  });

  it.each([
    ["a path as key", { key: "../../autostart" }],
    ["a key of dots", { key: ".." }],
    ["no label", { label: " " }],
    ["a label of another type", { label: 5 }],
    ["a coverage of another type", { coverage_pct: "90" }],
    ["formats as a list", { formats: ["https://f.example/a"] }],
    ["no secure address", { formats: { glyf: "http://f.example/a.ttf" } }],
  ])("leaves out an entry with %s and keeps the others", (_, change) => {
    const fonts = parseEmojiFontManifest(JSON.stringify({ fonts: [{ ...entry, ...change }, 7, entry] }));
    expect(fonts.map(({ key }) => key)).toEqual(["blob"]);
  });
});

describe("EmojiFontCatalog", () => {
  const manifest = JSON.stringify({
    fonts: [{ key: "noto-mono", label: "Noto", formats: { glyf: "https://f.example/noto.ttf" } }],
  });

  it("keeps the last good manifest for times without a network", async () => {
    const { platform, pages } = machine({ [manifestUrl]: manifest });
    const catalog = new EmojiFontCatalog(platform);
    await catalog.loadManifest();
    pages[manifestUrl] = "<html>Please sign in to this network</html>";
    expect(await catalog.loadManifest()).toHaveLength(1);
    delete pages[manifestUrl];
    expect(await catalog.loadManifest()).toHaveLength(1);
    await expect(new EmojiFontCatalog(machine({}).platform).loadManifest()).rejects.toThrow("HTTP 404");
  });

  it("downloads a font once and finds it again", async () => {
    const { platform, register, registered, asked } = machine({ "https://f.example/noto.ttf": "glyphs" });
    const [entry] = parseEmojiFontManifest(manifest);
    const family = await new EmojiFontCatalog(platform, register).downloadAndLoad(entry!);
    const next = new EmojiFontCatalog(platform, register);
    expect(await next.loadCached("noto-mono")).toBe(family);
    await next.downloadAndLoad(entry!);
    expect(asked).toHaveLength(1);
    expect(registered).toEqual(["ZelkEmoji_noto_mono  glyphs", "ZelkEmoji_noto_mono  glyphs"]);
  });

  it("keeps nothing that is no font, so that the next try can succeed", async () => {
    const { platform, register, stored, pages } = machine({ "https://f.example/noto.ttf": "<html>" });
    const catalog = new EmojiFontCatalog(platform, async (family, bytes) => {
      if (new TextDecoder().decode(bytes) !== "glyphs") throw new Error("No font");
      await register(family, bytes);
    });
    const [entry] = parseEmojiFontManifest(manifest);
    await expect(catalog.downloadAndLoad(entry!)).rejects.toThrow("No font");
    pages["https://f.example/noto.ttf"] = "glyphs";
    expect(await catalog.downloadAndLoad(entry!)).toBe("ZelkEmoji_noto_mono");
    expect(stored.size).toBe(1);
  });

  it("doesn't take a broken-off download or another font for the cached one", async () => {
    const { platform, register, stored } = machine({});
    stored.set("/support/emoji_fonts/noto.ttf.tmp", new Uint8Array());
    stored.set("/support/emoji_fonts/noto.tmp", new Uint8Array());
    stored.set("/support/emoji_fonts/noto-mono.ttf", new Uint8Array());
    expect(await new EmojiFontCatalog(platform, register).loadCached("noto")).toBeUndefined();
  });
});

describe("WebFontLoader", () => {
  const face = (weight: number, url: string, style = "normal") =>
    `@font-face { font-family: 'Open Sans'; font-style: ${style}; font-weight: ${weight}; src: url(${url}) format('truetype'); }`;
  const cssUrl = "https://css.example/css?family=Open+Sans%3A300%2C400%2C700%2C400italic";

  it("downloads regular and bold, and later takes them from the disk", async () => {
    const { platform, register, registered, stored, asked } = machine({
      [cssUrl]: [
        face(300, "https://f.example/light"),
        face(400, "https://f.example/regular"),
        face(400, "https://f.example/italic", "italic"),
        face(700, "https://f.example/bold"),
      ].join("\n"),
      "https://f.example/regular": "R",
      "https://f.example/bold": "B",
    });
    for (let run = 0; run < 2; run++) {
      const loader = new WebFontLoader(platform, register);
      expect(loader.use("Open Sans")).toBe("OpenSans");
      await loader.load("Open Sans");
    }
    expect(registered).toEqual(["OpenSans 400 R", "OpenSans 700 B", "OpenSans 400 R", "OpenSans 700 B"]);
    expect(asked).toHaveLength(3);
    expect([...stored.keys()]).toEqual([
      expect.stringMatching(/^\/support\/Open Sans_regular_[0-9a-f]{64}\.ttf$/),
      expect.stringMatching(/^\/support\/Open Sans_700_[0-9a-f]{64}\.ttf$/),
    ]);
  });

  it("keeps a font again that was deleted from the disk and chosen anew", async () => {
    const { platform, register, stored, pages } = machine({});
    pages[cssUrl] = face(400, "https://f.example/regular");
    pages["https://f.example/regular"] = "R";
    Object.assign(platform.files, { delete: async (path: string) => void stored.delete(path) });
    const loader = new WebFontLoader(platform, register);
    await loader.load("Open Sans");
    await loader.deleteFiles(await loader.files());
    expect(stored.size).toBe(0);
    await loader.load("Open Sans");
    expect(stored.size).toBe(1);
  });

  it("tells of a failure and tries again at the next use", async () => {
    const { platform, register, registered, pages } = machine({});
    const loader = new WebFontLoader(platform, register);
    loader.use("Open Sans");
    await expect(loader.load("Open Sans")).rejects.toThrow("HTTP 404");
    pages[cssUrl] = face(400, "https://f.example/regular");
    pages["https://f.example/regular"] = "R";
    await loader.load("Open Sans");
    expect(registered).toHaveLength(1);
    expect(() => loader.use("../etc/passwd")).toThrow("No web font");
  });
});

describe("font chains", () => {
  it("begin with the first choice, followed by emoji", () => {
    expect(interfaceFontChain([], ["Noto Color Emoji"])).toEqual([
      "Roboto",
      "Noto Color Emoji",
      "Noto Sans CJK SC",
      "Noto Sans CJK TC",
      "Noto Sans",
      "sans-serif",
    ]);
  });

  it("of code end in the system's own", () => {
    expect(codeFontChain("menlo", "Fira Code").slice(0, 3)).toEqual(["Menlo", "monospace", "Roboto Mono"]);
    expect(codeFontChain("custom", "").slice(0, 2)).toEqual(["monospace", "Roboto Mono"]);
    // Its digits come from there, too, and not from the interface's font.
    expect(cssFontFamily(codeFontChain("menlo", ""))).toMatch(/^"Menlo", monospace, /);
  });

  it.each([
    ["google:Klee One", "Klee One"],
    ["Inter", "Inter"],
    ["RobotoMono", "Roboto Mono"],
    ["google: ", undefined],
    ["Roboto", undefined],
    ["Menlo", undefined],
  ])("know that %j is web font %j", (entry, family) => {
    expect(webFamilyOf(entry)).toBe(family);
  });

  it("can't break out of the style sheet", () => {
    expect(cssFontFamily(['A"; color: red', "serif"])).toBe('"A\\"; color: red", serif');
  });
});
