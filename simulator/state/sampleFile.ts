import type * as td from "../../protocol/generated/td.ts";
import { sample } from "../media/sample.ts";
import type { FileSource, Files } from "./Files.ts";

interface Changes {
  readonly name?: string;
  /** How many times its content follows itself. */
  readonly repeat?: number;
}

/** A file of Telegram with the content of a sample, as in "videos/sailing.mp4". */
export function sampleFile(files: Files, path: string, { name, repeat = 1 }: Changes = {}): td.file {
  const { size, read } = sample(path);
  const [folder, ownName] = path.split("/") as [FileSource["folder"], string];
  return files.add({
    key: name ? `${folder}/${name}` : path,
    folder,
    name: name ?? ownName,
    size: size * repeat,
    async bytes() {
      const once = await read();
      if (repeat === 1) return once;
      const all = new Uint8Array(size * repeat);
      for (let i = 0; i < repeat; i++) all.set(once, i * size);
      return all;
    },
  });
}
