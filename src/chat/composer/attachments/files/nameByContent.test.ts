import { expect, test } from "vitest";
import { fileFormat } from "../../../../media/files/fileFormat.ts";
import { nameByContent } from "./nameByContent.ts";

const jpeg = "\xff\xd8\xff\xe0";
const film = "\0\0\0 ftypisom";

test.each([
  ["harbour.jpg ", jpeg, "harbour.jpg", "photo"],
  ["HARBOUR.JPG.", jpeg, "HARBOUR.JPG", "photo"],
  ["IMG_2041", jpeg, "IMG_2041.jpg", "photo"],
  ["harbour.jpg_large", jpeg, "harbour.jpg_large.jpg", "photo"],
  ["phone.png", jpeg, "phone.png", "photo"],
  ["letter.txt", jpeg, "letter.txt.jpg", "photo"],
  ["waves.png", "GIF89a", "waves.png.gif", "animation"],
  ["waves.png", "\x89PNG IHDR acTL IDAT", "waves.png", "animation"],
  ["waves.webp", "RIFF1234WEBPVP8X ICCP ANIM", "waves.webp", "animation"],
  ["waves.gif", film, "waves.gif.mp4", "video"],
  ["waves", "\x1aE\xdf\xa3\x01B\x82\x84webm", "waves.webm", "video"],
  // Built like a film.
  ["song.m4a ", film, "song.m4a", "video"],
  ["song.m4a", "\0\0\0 ftypM4A ", "song.m4a", "document"],
  // No file can have a longer name.
  ["ё".repeat(127), jpeg, "ё".repeat(127), "photo"],
  ["letter.txt", "Dear Ana", "letter.txt", "document"],
  ["Pru\u0308fung.txt", "Dear Ana", "Pr\u00fcfung.txt", "document"],
  ["letter.txt", "GIF89a was made in 1989", "letter.txt", "document"],
  ["letter.txt", "The free market", "letter.txt", "document"],
  ["clip.txt", "\0\0\0\x08wide", "clip.txt.mov", "video"],
  ["DSC_0042.NEF", "MM\0*\0\0\0\x08", "DSC_0042.NEF", "photo"],
  ["B0001.3FR", "II*\0\x08\0\0\0", "B0001.3FR", "photo"],
  ["Scan 29.12", "II*\0\x08\0\0\0", "Scan 29.12.tif", "photo"],
  ["drawing.jpg", "<svg></svg>", "drawing.jpg", "document"],
  ["old.avi", "RIFF1234AVI LIST", "old.avi", "document"],
  ["...", "", "...", "document"],
])("%j that begins with %j goes out as %j, a %s", async (name, beginning, expected, kind) => {
  const bytes = Uint8Array.from(beginning, (letter) => letter.charCodeAt(0));
  const format = await fileFormat(new Blob([bytes]));
  expect([nameByContent(name, format), format?.kind ?? "document"]).toEqual([expected, kind]);
});
