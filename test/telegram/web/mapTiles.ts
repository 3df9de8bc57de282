import { crc32, deflateSync } from "node:zlib";
import type { WebService } from "./Web.ts";

const side = 256;

/**
 * A server of map pictures, on which every point tells by its colour where it is: red and green count the pixels within a
 * tile, blue the tiles, sixteen each way.
 */
export const mapTiles: WebService = ({ method, path, headers }) => {
  const [, z, x, y] = (/^\/(\d+)\/(\d+)\/(\d+)\.png$/.exec(path) ?? []).map(Number);
  if (method !== "GET" || z === undefined || x === undefined || y === undefined) return { status: 404 };
  if (!headers["user-agent"] || headers["user-agent"] === "node") return { status: 403 };
  if (z > 19 || x >= 2 ** z || y >= 2 ** z) return { status: 400 };
  const rows = Buffer.alloc(side * (1 + side * 3));
  for (let down = 0; down < side; down++)
    for (let right = 0; right < side; right++)
      rows.set([right, down, (x % 16) * 16 + (y % 16)], down * (1 + side * 3) + 1 + right * 3);
  return { body: png(rows) };
};

/** Of 8-bit colours without transparency, each row with the 0 of an unfiltered one before it. */
function png(rows: Buffer): Buffer {
  const header = Buffer.alloc(13);
  header.writeUInt32BE(side, 0);
  header.writeUInt32BE(side, 4);
  header.set([8, 2], 8);
  const chunks = [chunk("IHDR", header), chunk("IDAT", deflateSync(rows)), chunk("IEND", Buffer.alloc(0))];
  return Buffer.concat([Buffer.from("\x89PNG\r\n\x1a\n", "latin1"), ...chunks]);
}

function chunk(name: string, content: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(name), content]);
  const number = (value: number) => {
    const bytes = Buffer.alloc(4);
    bytes.writeUInt32BE(value);
    return bytes;
  };
  return Buffer.concat([number(content.length), body, number(crc32(body))]);
}
