import { execFile } from "node:child_process";
import { mkdtemp, rm } from "node:fs/promises";
import { join } from "node:path";
import { promisify } from "node:util";
import type { DataDirectory } from "../DataDirectory.ts";
import { servedFile } from "../server/servedFiles.ts";

const run = promisify(execFile);
const limitMs = 60_000;

/** Makes sounds playable that the browser can't decode, where the machine has ffmpeg. */
export class SoundConverter {
  private readonly converted = new Map<string, Promise<string | null>>();

  constructor(private readonly data: DataDirectory) {}

  /** The path of the converted sound; null when there is none. */
  async convert(path: string): Promise<string | null> {
    const file = path.startsWith("/") ? await servedFile(this.data, path) : null;
    if (!file) return null;
    const known = this.converted.get(file);
    if (known) return known;
    const result = this.write(file);
    this.converted.set(file, result);
    if ((await result) === null) this.converted.delete(file);
    return result;
  }

  private async write(file: string): Promise<string | null> {
    const folder = await mkdtemp(join(this.data.temporary, "sound-"));
    const target = join(folder, "sound.flac");
    // Some files name others, which ffmpeg would fetch.
    const input = ["-protocol_whitelist", "file", "-i", `file:${file}`];
    const output = ["-map", "0:a:0", "-map_metadata", "-1", "-c:a", "flac", target];
    try {
      await run("ffmpeg", ["-nostdin", "-loglevel", "error", ...input, ...output], { timeout: limitMs });
      return target;
    } catch {
      await rm(folder, { recursive: true, force: true });
      return null;
    }
  }
}
