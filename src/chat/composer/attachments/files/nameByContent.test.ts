import { expect, test } from "vitest";
import { mediaKind } from "../../../model/sending/mediaKind.ts";
import { nameByContent } from "./nameByContent.ts";

const jpeg = "\xff\xd8\xff\xe0";
const film = "\0\0\0 ftypisom";

test.each([
  ["harbour.jpg ", jpeg, "harbour.jpg", "photo"],
  ["HARBOUR.JPG.", jpeg, "HARBOUR.JPG", "photo"],
  ["IMG_2041", jpeg, "IMG_2041.jpg", "photo"],
  ["harbour.jpg_large", jpeg, "harbour.jpg_large.jpg", "photo"],
  ["phone.png", jpeg, "phone.png", "photo"],
  ["waves.png", "GIF89a", "waves.png.gif", "animation"],
  ["waves.gif", film, "waves.gif.mp4", "video"],
  ["waves", "\x1aE\xdf\xa3\x01B\x82\x84webm", "waves.webm", "video"],
  // Built like a film.
  ["song.m4a ", film, "song.m4a", "document"],
  // No file can have a longer name.
  ["ё".repeat(127), jpeg, "ё".repeat(127), "document"],
  ["letter.txt", "Dear Ana", "letter.txt", "document"],
  ["...", "", "...", "document"],
])("%j that begins with %j goes out as %j, a %s", async (name, beginning, expected, kind) => {
  const bytes = Uint8Array.from(beginning, (letter) => letter.charCodeAt(0));
  const named = await nameByContent(name, async () => bytes);
  expect([named, mediaKind(named)]).toEqual([expected, kind]);
});

test("a file that can't be read keeps its name", async () => {
  expect(await nameByContent("gone.pdf", () => Promise.reject(new Error("gone")))).toBe("gone.pdf");
});
