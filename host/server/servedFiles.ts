import { realpath } from "node:fs/promises";
import { join, relative, sep } from "node:path";
import type { DataDirectory } from "../DataDirectory.ts";
import { isWithin } from "../services/PathGuard.ts";

/**
 * TDLib keeps an account's downloads in "files", but small and short-lived ones in folders beside it. Its database lies
 * among them, with the login key. Left out are the identity documents in "passport", which no view shows.
 */
const downloads =
  "files|notification_sounds|photos|profile_photos|secret|secret_thumbnails|stickers|stories|temp|thumbnails|" +
  "video_notes|videos|voice|wallpapers";
const accountFiles = new RegExp(`^tdlib/(account-\\d+/)?(${downloads})/`);

/**
 * The real path of a file that a view may show, or null: downloads of the accounts, the program's caches
 * and temporary files, and nothing else.
 */
export async function servedFile(data: DataDirectory, path: string): Promise<string | null> {
  if (path.includes("\0")) return null;
  const [file, support, temporary] = await Promise.all(
    [path, data.support, data.temporary].map((entry) => realpath(entry).catch(() => null)),
  );
  if (!file || !support || !temporary) return null;
  if (isWithin(file, temporary)) return file;
  if (!isWithin(file, support)) return null;
  const inside = relative(support, file).split(sep).join("/");
  return !inside.startsWith("tdlib/") || accountFiles.test(inside) ? file : null;
}

/** The page's own file for a path of the program's address; null when that leads out of its folder. */
export function pageFile(folder: string, path: string): string | null {
  const file = join(folder, path === "" ? "index.html" : path);
  return isWithin(file, folder) ? file : null;
}
