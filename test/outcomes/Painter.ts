import { crc32 } from "node:zlib";
import type { Page } from "playwright-core";
import { openPage } from "../support/openPage.ts";

type Point = readonly [x: number, y: number];

/** Paints pictures to send, and looks at those that arrive, in a browser that knows nothing of the program. */
export class Painter {
  private page: Promise<Page> | undefined;

  private get bare(): Promise<Page> {
    this.page ??= openPage();
    return this.page;
  }

  /** Red, green, blue and yellow, from the upper left corner on. */
  async corners(
    width: number,
    height: number,
    type = "image/jpeg",
    colorSpace: PredefinedColorSpace = "srgb",
  ): Promise<Buffer> {
    const address = await (await this.bare).evaluate(
      ([width, height, type, colorSpace]) => {
        const canvas = Object.assign(document.createElement("canvas"), { width, height });
        const context = canvas.getContext("2d", { colorSpace })!;
        ["#f00", "#0f0", "#00f", "#ff0"].forEach((color, at) => {
          context.fillStyle = color;
          context.fillRect(((at % 2) * width) / 2, (Math.floor(at / 2) * height) / 2, width / 2, height / 2);
        });
        return canvas.toDataURL(type);
      },
      [width, height, type, colorSpace] as const,
    );
    return Buffer.from(address.split(",")[1]!, "base64");
  }

  /** What a picture shows at fractions of its size, and how large it is. */
  async look(picture: Buffer, ...points: Point[]): Promise<{ size: number[]; colors: string[] }> {
    return (await this.bare).evaluate(
      async ([data, points]) => {
        const image = await createImageBitmap(await (await fetch(`data:;base64,${data}`)).blob());
        const { width, height } = image;
        const context = new OffscreenCanvas(width, height).getContext("2d")!;
        context.drawImage(image, 0, 0);
        const colors = points.map(([x, y]) => {
          const { data } = context.getImageData(Math.floor(x * width), Math.floor(y * height), 1, 1);
          const [red, green, blue] = [...data].map((part) => part > 127);
          const names = ["black", "blue", "green", "cyan", "red", "magenta", "yellow", "white"];
          return names[(red ? 4 : 0) + (green ? 2 : 0) + (blue ? 1 : 0)]!;
        });
        return { size: [width, height], colors };
      },
      [picture.toString("base64"), points] as const,
    );
  }
}

/** So many pictures of one colour each, in the form that is mostly taken for moving ones. */
export function gif(count: number, side = 300): Buffer {
  const size = [side & 255, side >> 8, side & 255, side >> 8];
  // A new table of codes after every second pixel, so that each code has three bits.
  const codesOf = (color: number) =>
    [
      ...Array((side * side) / 2)
        .fill([4, color, color])
        .flat(),
      5,
    ] as number[];
  const pictures = Array.from({ length: count }, (_, index) => {
    const bits = codesOf(index % 4).flatMap((code) => [code & 1, (code >> 1) & 1, code >> 2]);
    const bytes = Array.from({ length: Math.ceil(bits.length / 8) }, (_, at) =>
      bits.slice(at * 8, at * 8 + 8).reduce((sum, bit, place) => sum + (bit << place), 0),
    );
    const blocks = Array.from({ length: Math.ceil(bytes.length / 255) }, (_, at) =>
      bytes.slice(at * 255, at * 255 + 255),
    );
    const pause = [0x21, 0xf9, 4, 0, 50, 0, 0, 0];
    return [
      ...pause,
      0x2c,
      0,
      0,
      0,
      0,
      ...size,
      0,
      2,
      ...blocks.flatMap((block) => [block.length, ...block]),
      0,
    ];
  });
  const colors = [255, 0, 0, 0, 255, 0, 0, 0, 255, 255, 255, 0];
  return Buffer.from([...Buffer.from("GIF89a"), ...size, 0xf1, 0, 0, ...colors, ...pictures.flat(), 0x3b]);
}

/** Shows PNG pictures of one size one after the other, each for half a second. */
export function movingPng(...frames: Buffer[]): Buffer {
  const numbers = (...values: number[]) => {
    const bytes = Buffer.alloc(values.length * 4);
    for (const [index, value] of values.entries()) bytes.writeUInt32BE(value, index * 4);
    return bytes;
  };
  const chunk = (name: string, ...content: Buffer[]) => {
    const body = Buffer.concat([Buffer.from(name), ...content]);
    return Buffer.concat([numbers(body.length - 4), body, numbers(crc32(body))]);
  };
  const pixelsOf = (png: Buffer) => {
    const parts: Buffer[] = [];
    for (let at = 8; at < png.length; at += png.readUInt32BE(at) + 12)
      if (png.toString("latin1", at + 4, at + 8) === "IDAT")
        parts.push(png.subarray(at + 8, at + 8 + png.readUInt32BE(at)));
    return Buffer.concat(parts);
  };
  const first = frames[0]!;
  const size = [first.readUInt32BE(16), first.readUInt32BE(20)];
  let count = 0;
  const shown = frames.flatMap((frame, index) => [
    chunk("fcTL", numbers(count++, ...size, 0, 0), Buffer.from([0, 1, 0, 2, 0, 0])),
    index === 0 ? chunk("IDAT", pixelsOf(frame)) : chunk("fdAT", numbers(count++), pixelsOf(frame)),
  ]);
  // Up to its size it begins as a still one.
  return Buffer.concat([
    first.subarray(0, 33),
    chunk("acTL", numbers(frames.length, 0)),
    ...shown,
    chunk("IEND"),
  ]);
}

/** The same JPEG as a camera writes it that was held upright: lying on its left side, with a note to turn it clockwise. */
export function heldUpright(jpeg: Buffer): Buffer {
  const orientation = [0x01, 0x12, 0, 3, 0, 0, 0, 1, 0, 6, 0, 0];
  const tiff = [0x4d, 0x4d, 0, 42, 0, 0, 0, 8, 0, 1, ...orientation, 0, 0, 0, 0];
  const note = Buffer.concat([Buffer.from("Exif\0\0"), Buffer.from(tiff)]);
  const head = Buffer.from([0xff, 0xe1, 0, note.length + 2]);
  return Buffer.concat([jpeg.subarray(0, 2), head, note, jpeg.subarray(2)]);
}
