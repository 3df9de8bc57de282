import { mkdtemp, rm } from "node:fs/promises";
import { join } from "node:path";
import type { DataDirectory } from "../DataDirectory.ts";
import { servedFile } from "../server/servedFiles.ts";
import { runFfmpeg } from "./runFfmpeg.ts";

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
    try {
      await runFfmpeg(file, ["-map", "0:a:0", "-c:a", "flac"], target);
      return target;
    } catch {
      await rm(folder, { recursive: true, force: true });
      return null;
    }
  }
}
