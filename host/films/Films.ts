import { execFile } from "node:child_process";
import { promisify } from "node:util";
import type { ConvertedFilm as Answer } from "../../protocol/HostServices.ts";
import type { PartSource } from "../server/sendStream.ts";
import { ConvertedFilm } from "./ConvertedFilm.ts";
import { FilmInput } from "./FilmInput.ts";

interface Probe {
  readonly streams?: readonly { readonly codec_type: string }[];
  readonly format?: { readonly duration?: string };
}

const run = promisify(execFile);
const probeLimitMs = 60_000;

/** Films in formats that browsers don't play, made watchable by ffmpeg where the machine has it. */
export class Films {
  private current: { readonly name: string; readonly film: ConvertedFilm } | null = null;
  private lastName = 0;

  constructor(
    private readonly temporary: string,
    private readonly sourceOf: (stream: string) => PartSource,
  ) {}

  /** One film is watched at a time: the one before ends. */
  async convert(stream: string, size: number, onlyWithSound: boolean): Promise<Answer> {
    const input = await FilmInput.open(size, this.sourceOf(stream));
    try {
      const { duration, kinds } = await probe(input);
      if (!(duration > 0 && kinds.includes(onlyWithSound ? "audio" : "video")))
        throw new Error("ffmpeg finds no film in it");
      const film = await ConvertedFilm.open(this.temporary, input, duration);
      this.current?.film.close();
      this.lastName += 1;
      this.current = { name: String(this.lastName), film };
      return { name: this.current.name };
    } catch (error) {
      input.close();
      const isMissing = (error as NodeJS.ErrnoException).code === "ENOENT";
      return { failure: isMissing ? "noConverter" : "unreadable" };
    }
  }

  close(name: string): void {
    if (this.current?.name !== name) return;
    this.current.film.close();
    this.current = null;
  }

  /** The file for a path as "NAME/0.ts", once it is there. */
  async file(path: string): Promise<string | null> {
    const [name, file = ""] = path.split("/");
    const { current } = this;
    return current && current.name === name ? current.film.file(file) : null;
  }
}

async function probe({ environment }: FilmInput): Promise<{ duration: number; kinds: string[] }> {
  const question = "-v error -show_entries stream=codec_type:format=duration -of json";
  const { stdout } = await run("ffprobe", [...question.split(" "), ...FilmInput.options], {
    env: environment,
    timeout: probeLimitMs,
  });
  const { streams = [], format }: Probe = JSON.parse(stdout);
  return { duration: Number(format?.duration), kinds: streams.map(({ codec_type }) => codec_type) };
}
