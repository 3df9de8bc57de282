import type { FileEntry, FileService } from "../../platform/Platform.ts";

export interface WebFontFile {
  readonly path: string;
  /** As the catalogue writes it. */
  readonly family: string;
  /** "regular", "700italic"; empty for what no loader of ours wrote. */
  readonly variant: string;
  readonly bytes: number;
  readonly modifiedMs: number;
}

/** The downloaded files of the web catalogue. They lie among others, which don't count. */
export async function listWebFontFiles(files: FileService): Promise<WebFontFile[]> {
  const directory = files.applicationSupportDirectory;
  return (await files.list(directory)).flatMap((entry) => describe(directory, entry) ?? []);
}

export function webFontFileName(family: string, variant: string, checksum: string): string {
  return `${family}_${variant}_${checksum}.ttf`;
}

function describe(directory: string, entry: FileEntry): WebFontFile | undefined {
  const prefix = !entry.isDirectory && /^(.+)_[a-fA-F0-9]{16,128}\.ttf$/.exec(entry.name)?.[1];
  if (!prefix) return undefined;
  const [, family, variant] = /^(.+)_(regular|italic|[1-9]00(?:italic)?)$/i.exec(prefix) ?? [];
  return {
    path: `${directory}/${entry.name}`,
    family: (family ?? prefix).replaceAll("_", " ").trim() || prefix,
    variant: variant ?? "",
    bytes: entry.size,
    modifiedMs: entry.modifiedMs,
  };
}
