import { readFileSync } from "node:fs";
import { expect, it } from "vitest";
import { heicFacts } from "./heicFacts.ts";

const box = (name: string, ...content: number[]): number[] => [
  ...[0, 0, (8 + content.length) >> 8, (8 + content.length) & 255],
  ...Buffer.from(name),
  ...content,
];
const size = (width: number, height: number) =>
  box("ispe", 0, 0, 0, 0, 0, 0, width >> 8, width & 255, 0, 0, height >> 8, height & 255);
const factsOf = (bytes: Uint8Array<ArrayBuffer>) => heicFacts(new Blob([bytes]));

/** A profile of which only the place of its red matters here. */
const profile = (red: number) =>
  box(
    "colr",
    ...Buffer.from("prof"),
    ...Array<number>(128).fill(0),
    ...[0, 0, 0, 1, ...Buffer.from("rXYZ"), 0, 0, 0, 144, 0, 0, 0, 20],
    ...[...Buffer.from("XYZ "), 0, 0, 0, 0, 0, 0, Math.round(red * 256), 0],
  );

it.each([
  ["those of a phone", profile(0.515), true],
  ["those of a screen", profile(0.436), false],
  ["those of a phone, by number", box("colr", ...Buffer.from("nclx"), 0, 12, 0, 13, 0, 6, 0x80), true],
])(
  "reads how large a phone's photo is, which is turned and made of tiles, and its colours: %s",
  async (_, colors, hasWideColors) => {
    const properties = box(
      "ipco",
      ...size(512, 512),
      ...size(4032, 3024),
      ...box("irot", 3),
      ...size(320, 240),
      ...colors,
    );
    // Picture 1 is a tile, 7 the photo, 8 the small one.
    const links = box("ipma", 0, 0, 0, 0, 0, 0, 0, 3, 0, 1, 1, 1, 0, 7, 3, 2, 0x83, 5, 0, 8, 2, 4, 0x83);
    const about = [...box("pitm", 0, 0, 0, 0, 0, 7), ...box("iprp", ...properties, ...links)];
    const photo = Uint8Array.from([
      ...box("ftyp", ...Buffer.from("heic")),
      ...box("meta", 0, 0, 0, 0, ...about),
    ]);
    expect(await factsOf(photo)).toEqual({ size: { width: 3024, height: 4032 }, hasWideColors });
    expect(await factsOf(photo.slice(0, 90))).toBeUndefined();
    expect(await factsOf(Uint8Array.from(Buffer.from("GIF89a, and much else")))).toBeUndefined();
    const real = readFileSync(new URL("../../../test/composer/files/redAndBlue.heic", import.meta.url));
    expect(await factsOf(Uint8Array.from(real))).toEqual({
      size: { width: 60, height: 40 },
      hasWideColors: false,
    });
    expect(await factsOf(Uint8Array.from(real.subarray(0, -20)))).toBeUndefined();
  },
);
