import { mkdtemp, rm, stat } from "node:fs/promises";
import { join } from "node:path";
import type { ConvertedAvatar } from "../../protocol/NativeChannels.ts";
import type { DataDirectory } from "../DataDirectory.ts";
import { servedFile } from "../server/servedFiles.ts";
import { runFfmpeg } from "./runFfmpeg.ts";

/** In bits per second. Film that is hard to compress gets larger than that, so there is a second try. */
const rates = [1_300_000, 900_000, 500_000];
const largest = 2_000_000;

const look = [
  ..."-t 9.9 -map 0:v:0 -an -c:v libx264 -crf 24 -movflags +faststart".split(" "),
  ...["-vf", "crop='min(iw,ih)':'min(iw,ih)',scale=640:640,setsar=1,fps=30,format=yuv420p"],
];

/** Makes moving profile photos: Telegram takes square MP4 files of at most ten seconds and 2 MB. */
export class AvatarConverter {
  constructor(private readonly data: DataDirectory) {}

  async convert(path: string): Promise<ConvertedAvatar> {
    const file = path.startsWith("/") ? await servedFile(this.data, path) : null;
    if (!file) return { failure: "unreadable" };
    const folder = await mkdtemp(join(this.data.temporary, "avatar-"));
    const target = join(folder, "avatar.mp4");
    try {
      for (const rate of rates) {
        const limits = ["-maxrate", String(rate), "-bufsize", String(rate)];
        await runFfmpeg(file, [...look, ...limits], target);
        if ((await stat(target)).size <= largest) return { path: target };
      }
      throw new Error("This video can't be made small enough");
    } catch (error) {
      await rm(folder, { recursive: true, force: true });
      const isMissing = (error as NodeJS.ErrnoException).code === "ENOENT";
      return { failure: isMissing ? "noConverter" : "unreadable" };
    }
  }
}
