import { readFileSync } from "node:fs";
import { expect, it } from "vitest";
import { heicSize } from "./heicSize.ts";

const box = (name: string, ...content: number[]): number[] => [
  ...[0, 0, (8 + content.length) >> 8, (8 + content.length) & 255],
  ...Buffer.from(name),
  ...content,
];
const size = (width: number, height: number) =>
  box("ispe", 0, 0, 0, 0, 0, 0, width >> 8, width & 255, 0, 0, height >> 8, height & 255);
const sizeOf = (bytes: Uint8Array<ArrayBuffer>) => heicSize(new Blob([bytes]));

it("reads how large a phone's photo is, which is turned and made of tiles", async () => {
  const properties = box(
    "ipco",
    ...size(512, 512),
    ...size(4032, 3024),
    ...box("irot", 3),
    ...size(320, 240),
  );
  // Picture 1 is a tile, 7 the photo, 8 the small one.
  const links = box("ipma", 0, 0, 0, 0, 0, 0, 0, 3, 0, 1, 1, 1, 0, 7, 2, 2, 0x83, 0, 8, 2, 4, 0x83);
  const about = [...box("pitm", 0, 0, 0, 0, 0, 7), ...box("iprp", ...properties, ...links)];
  const photo = Uint8Array.from([
    ...box("ftyp", ...Buffer.from("heic")),
    ...box("meta", 0, 0, 0, 0, ...about),
  ]);
  expect(await sizeOf(photo)).toEqual({ width: 3024, height: 4032 });
  expect(await sizeOf(photo.slice(0, 90))).toBeUndefined();
  expect(await sizeOf(Uint8Array.from(Buffer.from("GIF89a, and much else")))).toBeUndefined();
  const real = readFileSync(new URL("../../../test/composer/files/redAndBlue.heic", import.meta.url));
  expect(await sizeOf(Uint8Array.from(real))).toEqual({ width: 60, height: 40 });
});
