import { execFile } from "node:child_process";
import { promisify } from "node:util";

const run = promisify(execFile);
const limitMs = 60_000;

/** Makes another file of this one, without what it tells of where and when it was made. */
export async function runFfmpeg(file: string, options: readonly string[], target: string): Promise<void> {
  // Some files name others, which ffmpeg would fetch.
  const input = ["-protocol_whitelist", "file", "-i", `file:${file}`];
  const output = ["-map_metadata", "-1", ...options, target];
  await run("ffmpeg", ["-nostdin", "-loglevel", "error", "-y", ...input, ...output], { timeout: limitMs });
}
