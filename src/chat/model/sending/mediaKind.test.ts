import { expect, test } from "vitest";
import { mediaKind } from "./mediaKind.ts";

test.each([
  ["Trip.JPG", "photo", "photo"],
  ["moving.GIF", "animation", "animation"],
  ["film.MKV", "video", "video"],
  ["archive.tar.gz", "document", "photo"],
  ["name", "document", "photo"],
])("%s is a %s, from the photo library a %s", (name, kind, fromLibrary) => {
  expect([mediaKind(name), mediaKind(name, true)]).toEqual([kind, fromLibrary]);
});
