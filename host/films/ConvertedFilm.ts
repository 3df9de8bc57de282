import { access, mkdtemp, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { FilmInput } from "./FilmInput.ts";
import { SegmentWriter, segmentLength } from "./SegmentWriter.ts";

const patienceMs = 45_000;
const lookMs = 40;
/** A player that was paused this long gets its next segment a little later. */
const idleMs = 60_000;

/** A film that is converted while it is watched, from wherever the player asks for it. */
export class ConvertedFilm {
  private writer: SegmentWriter | null = null;
  private idle: NodeJS.Timeout | undefined;
  private isClosed = false;

  private constructor(
    private readonly folder: string,
    private readonly input: FilmInput,
  ) {}

  static async open(temporary: string, input: FilmInput, duration: number): Promise<ConvertedFilm> {
    const folder = await mkdtemp(join(temporary, "film-"));
    await writeFile(join(folder, "index.m3u8"), playlist(duration));
    return new ConvertedFilm(folder, input);
  }

  /** The path of the playlist or of one of its segments, once it is there. */
  async file(name: string): Promise<string | null> {
    if (name === "index.m3u8") return join(this.folder, name);
    const segment = Number(/^(\d+)\.ts$/.exec(name)?.[1] ?? Number.NaN);
    if (Number.isNaN(segment)) return null;
    const path = join(this.folder, `${segment}.ts`);
    const deadline = performance.now() + patienceMs;
    this.want(segment);
    while (!(await exists(path))) {
      const hasFailed = this.writer?.hasEnded ?? true;
      if (this.isClosed || performance.now() > deadline || (hasFailed && !(await exists(path)))) return null;
      await new Promise((resolve) => setTimeout(resolve, lookMs));
    }
    return path;
  }

  close(): void {
    this.isClosed = true;
    clearTimeout(this.idle);
    this.writer?.stop();
    this.input.close();
    void rm(this.folder, { recursive: true, force: true, maxRetries: 3 });
  }

  private want(segment: number): void {
    clearTimeout(this.idle);
    this.idle = setTimeout(() => this.writer?.stop(), idleMs);
    this.idle.unref();
    if (this.isClosed) return;
    if (!this.writer || this.writer.hasEnded || !this.writer.reaches(segment)) {
      this.writer?.stop();
      this.writer = new SegmentWriter(this.folder, segment, this.input.environment);
    }
    this.writer.wanted = segment;
  }
}

/** All segments at once, so that the player knows the length and can jump anywhere. */
function playlist(duration: number): string {
  const lines = ["#EXTM3U", "#EXT-X-VERSION:3", `#EXT-X-TARGETDURATION:${segmentLength}`];
  lines.push("#EXT-X-MEDIA-SEQUENCE:0", "#EXT-X-PLAYLIST-TYPE:VOD");
  for (let segment = 0; segment * segmentLength < duration; segment++) {
    const length = Math.min(segmentLength, duration - segment * segmentLength);
    lines.push(`#EXTINF:${length.toFixed(3)},`, `${segment}.ts`);
  }
  return `${lines.join("\n")}\n#EXT-X-ENDLIST\n`;
}

async function exists(path: string): Promise<boolean> {
  return access(path).then(
    () => true,
    () => false,
  );
}
