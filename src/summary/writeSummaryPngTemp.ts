import { wholeCharacters } from "../base/wholeCharacters.ts";
import type { FileService } from "../platform/Platform.ts";

const longestName = 80;

/** Writes a picture to a temporary file that bears its name; gives the path. */
export async function writeSummaryPngTemp(
  bytes: Uint8Array,
  name: string,
  files: Pick<FileService, "temporaryDirectory" | "write">,
): Promise<string> {
  const path = `${files.temporaryDirectory}/${fileNameOf(name)}.png`;
  await files.write(path, bytes);
  return path;
}

function fileNameOf(name: string): string {
  const clean = name
    .trim()
    .replace(/\.png$/i, "")
    .replace(/[\\/:*?"<>|\n\r]+/g, "_")
    .replace(/\s+/g, " ");
  return wholeCharacters(clean.slice(0, longestName)).trim();
}
