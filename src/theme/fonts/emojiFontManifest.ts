import { isObject } from "../../base/isObject.ts";

export interface EmojiFontManifestEntry {
  readonly key: string;
  readonly label: string;
  readonly license: string;
  readonly url: string;
  readonly emojiVersion: string;
  /** Of the font's file, without a dot. */
  readonly extension: string;
}

/** The usable fonts of a manifest, in its order. What is malformed or unsafe is left out. */
export function parseEmojiFontManifest(text: string): EmojiFontManifestEntry[] {
  const document: unknown = JSON.parse(text);
  if (!isObject(document)) throw new Error("The emoji font manifest is not an object");
  const fonts = document.fonts ?? [];
  if (!Array.isArray(fonts)) throw new Error('"fonts" of the emoji font manifest is not a list');
  return fonts.flatMap((font) => (isObject(font) ? (parseEntry(font) ?? []) : []));
}

const memberTypes = {
  key: "string",
  label: "string",
  license: "string",
  kind: "string",
  coverage_pct: "number",
  emoji_version: "string",
  updated: "string",
  formats: "object",
} as const;

/** The best first. */
const formatPreference = ["sbix", "glyf", "colrv0", "svginot"];

function parseEntry(font: Record<string, unknown>): EmojiFontManifestEntry | undefined {
  const wellTyped = Object.entries(memberTypes).every(([name, type]) => {
    const value = font[name] ?? undefined;
    return value === undefined || (type === "object" ? isObject(value) : typeof value === type);
  });
  if (!wellTyped) return undefined;

  const text = (name: string) => String(font[name] ?? "").trim();
  const formats = (font.formats ?? {}) as Record<string, unknown>;
  const url = formatPreference.map((format) => formats[format]).find(isHttpsAddress);
  const key = text("key");
  const label = text("label");
  if (!url || !isSafeKey(key) || !label) return undefined;
  return {
    key,
    label,
    license: text("license"),
    url,
    emojiVersion: text("emoji_version"),
    extension: extensionOf(url),
  };
}

function isHttpsAddress(value: unknown): value is string {
  return typeof value === "string" && value.startsWith("https://");
}

/** Keys become file names, and the manifest comes from outside. */
export function isSafeKey(key: string): boolean {
  return /^[A-Za-z0-9_.-]+$/.test(key) && !key.includes("..");
}

function extensionOf(url: string): string {
  const path = URL.canParse(url) ? new URL(url).pathname : "";
  return /\.([A-Za-z0-9]+)$/.exec(path)?.[1] ?? "ttf";
}
