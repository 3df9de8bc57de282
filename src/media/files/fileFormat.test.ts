import { expect, test } from "vitest";
import { fileFormat } from "./fileFormat.ts";

const numbers = (...bytes: number[]) => String.fromCharCode(...bytes);
const short = (value: number) => numbers(value >> 8, value & 255);
const turned = (text: string) => [...text].reverse().join("");

/** Each is only the beginning of such a file, which may be all that there is of it. */
const pictures: Readonly<Record<string, (side: number) => string>> = {
  png: (side) => `\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0${short(side)}\0\0${short(side)}`,
  gif: (side) => `GIF89a${turned(short(side)).repeat(2)}`,
  // What the camera and its maker say comes first.
  jpg: (side) =>
    `\xff\xd8${`\xff\xe1${short(40_000)}${"\0".repeat(39_998)}`.repeat(2)}\xff\xc2\0\x11\x08${short(side).repeat(2)}\0`,
  bmp: (side) => `BM1234\0\0\0\x001234\x28\0\0\0${`${turned(short(side))}\0\0`.repeat(2)}`,
};

test.each(Object.entries(pictures))(
  "a %s that would fill the memory is only a file",
  async (ending, make) => {
    const kindOf = async (side: number) => {
      const bytes = Uint8Array.from(make(side), (letter) => letter.charCodeAt(0));
      const format = await fileFormat(new Blob([bytes]));
      expect(format?.ending).toBe(ending);
      return format?.kind;
    };
    expect(await kindOf(60_000)).toBe("document");
    expect(await kindOf(14_000)).toBe(ending === "gif" ? "animation" : "photo");
  },
);
