import { type ChildProcess, spawn } from "node:child_process";
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { FilmInput } from "./FilmInput.ts";

/** Seconds of film in one segment. */
export const segmentLength = 2;
const mostAhead = 5;
const tendMs = 250;

/** One run of ffmpeg, which writes segment after segment and rests when it is far ahead of the player. */
export class SegmentWriter {
  private readonly child: ChildProcess;
  private readonly list: string;
  private readonly timer: NodeJS.Timeout;
  private readonly killWithHost = () => this.child.kill("SIGKILL");
  private newest: number;
  private isResting = false;
  private ended = false;
  wanted: number;

  constructor(
    folder: string,
    private readonly first: number,
    environment: NodeJS.ProcessEnv,
  ) {
    this.newest = first - 1;
    this.wanted = first;
    this.list = join(folder, `from-${first}.m3u8`);
    const start = String(first * segmentLength);
    const conversion = [
      ..."-map 0:v:0? -map 0:a:0? -c:v libx264 -preset veryfast -tune zerolatency -crf 23".split(" "),
      ..."-pix_fmt yuv420p -vf scale='min(1280,iw)':-2 -c:a aac -ac 2 -muxdelay 0".split(" "),
      ...["-force_key_frames", `expr:gte(t,n_forced*${segmentLength})`, "-output_ts_offset", start],
    ];
    const segments = [
      ...`-f hls -hls_time ${segmentLength} -hls_list_size 0 -hls_flags temp_file`.split(" "),
      ...["-start_number", String(first), "-hls_segment_filename", join(folder, "%d.ts"), this.list],
    ];
    this.child = spawn(
      "ffmpeg",
      [
        "-nostdin",
        "-loglevel",
        "error",
        "-y",
        "-ss",
        start,
        ...FilmInput.options,
        ...conversion,
        ...segments,
      ],
      { env: environment, stdio: "ignore" },
    );
    for (const event of ["exit", "error"] as const) this.child.once(event, () => this.leave());
    process.on("exit", this.killWithHost);
    this.timer = setInterval(() => void this.tend(), tendMs);
  }

  get hasEnded(): boolean {
    return this.ended;
  }

  /** Whether this segment will come soon without another run. */
  reaches(segment: number): boolean {
    return segment >= this.first && segment <= this.newest + 3;
  }

  stop(): void {
    this.child.kill("SIGKILL");
    this.leave();
  }

  private leave(): void {
    this.ended = true;
    clearInterval(this.timer);
    process.off("exit", this.killWithHost);
  }

  private async tend(): Promise<void> {
    const names = (await readFile(this.list, "utf8").catch(() => "")).match(/^\d+(?=\.ts$)/gm);
    this.newest = Number(names?.at(-1) ?? this.newest);
    const rests = this.newest > this.wanted + mostAhead;
    if (rests === this.isResting || this.ended) return;
    this.isResting = rests;
    this.child.kill(rests ? "SIGSTOP" : "SIGCONT");
  }
}
