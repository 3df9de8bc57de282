import { rm } from "node:fs/promises";
import { dirname } from "node:path";
import type { DataDirectory } from "../DataDirectory.ts";
import { servedFile } from "../server/servedFiles.ts";
import { runFfmpeg } from "./runFfmpeg.ts";

/** Many films begin in the dark: it takes the picture that has most in common with the others of the first second. */
const look = [
  ..."-map 0:v:0 -an -frames:v 1 -vf".split(" "),
  "thumbnail=30,scale=320:320:force_original_aspect_ratio=decrease",
];

/** The path of a small picture of a film; null when there is none to be had, or no ffmpeg. */
export async function filmPicture(data: DataDirectory, path: string): Promise<string | null> {
  const film = path.startsWith("/") ? await servedFile(data, path) : null;
  if (!film) return null;
  const target = await data.newUpload("thumbnail.jpg");
  try {
    await runFfmpeg(film, look, target);
    return target;
  } catch {
    await rm(dirname(target), { recursive: true, force: true });
    return null;
  }
}
