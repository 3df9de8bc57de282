import { copyFileSync, mkdirSync, mkdtempSync, readFileSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, extname, join } from "node:path";

const samples = join(import.meta.dirname, "../../simulator/media/samples");
const sampleOf: Readonly<Record<string, string>> = {
  ".jpg": "profile_photos/garden-0.jpg",
  ".ogg": "voice/voice9.ogg",
  ".png": "profile_photos/garden-0.jpg",
};

/**
 * Makes a data directory as a version left it a minute ago. The file holds its texts by their names, with "%DATA%" for the
 * directory's own path. Each picture and sound that they name is there, too.
 */
export function makeDirectory(file: string): string {
  const data = mkdtempSync(join(tmpdir(), "zelk-older-"));
  const path = (name: string) => {
    const file = join(data, name);
    mkdirSync(dirname(file), { recursive: true });
    return file;
  };
  const all = untilNow(readFileSync(file, "utf8"));
  for (const [name, content] of Object.entries(JSON.parse(all))) {
    const text = typeof content === "string" ? content : JSON.stringify(content);
    writeFileSync(path(name), text.replaceAll("%DATA%", data));
  }
  for (const [, name = ""] of all.matchAll(/%DATA%\/([\w./-]+)/g))
    copyFileSync(join(samples, sampleOf[extname(name)]!), path(name));
  return data;
}

/** Moves all times, so that nothing is too old to be edited. */
function untilNow(text: string): string {
  const day = 86_400;
  const end = Math.max(...[...text.matchAll(/"date\\?": ?(\d{10})\b/g)].map(([, time]) => Number(time)));
  const shift = Math.floor(Date.now() / 1000) - 60 - end;
  return text.replace(/\b(\d{10})(\d{3})?\b/g, (number, time, rest = "") =>
    Math.abs(time - end) < day ? Number(time) + shift + rest : number,
  );
}
