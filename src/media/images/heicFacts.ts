import type { Size } from "../../base/logicalPixels.ts";
import { fileFormat } from "../files/fileFormat.ts";

/** What describes the pictures of a file stands in its first part. */
const headLength = 256 * 1024;

interface Box {
  readonly name: string;
  readonly from: number;
  readonly to: number;
}

interface HeicFacts {
  /** Upright. */
  readonly size: Size;
  /** Phones take photos in more colours than a browser expects. */
  readonly hasWideColors: boolean;
}

/** What a phone's photo says of itself, without decoding it, which takes long. Undefined for other files, and for one that broke off. */
export async function heicFacts(file: Blob): Promise<HeicFacts | undefined> {
  // Others are built in the same way, and browsers know them better.
  if ((await fileFormat(file))?.ending !== "heic") return undefined;
  const head = new DataView(await file.slice(0, headLength).arrayBuffer());
  try {
    const isWhole = boxesIn(head, 0, head.byteLength).every(({ to }) => to <= file.size);
    return isWhole ? factsIn(head) : undefined;
  } catch (error) {
    // It isn't built like one, or goes on elsewhere.
    if (error instanceof RangeError) return undefined;
    throw error;
  }
}

/** The file also has tiles, of which the picture is made, and a smaller one: each with a size of its own. */
function factsIn(head: DataView): HeicFacts | undefined {
  const meta = boxesIn(head, 0, head.byteLength).find(({ name }) => name === "meta");
  if (!meta) return undefined;
  const parts = boxesIn(head, meta.from + 4, meta.to);
  const primary = parts.find(({ name }) => name === "pitm");
  const about = parts.find(({ name }) => name === "iprp");
  if (!primary || !about) return undefined;
  const [all, links] = ["ipco", "ipma"].map((wanted) =>
    boxesIn(head, about.from, about.to).find(({ name }) => name === wanted),
  );
  if (!all || !links) return undefined;
  const properties = boxesIn(head, all.from, all.to);
  const own = propertiesOf(idAt(head, primary, primary.from + 4), head, links).map(
    (index) => properties[index - 1],
  );
  const size = own.find((one) => one?.name === "ispe");
  const turn = own.find((one) => one?.name === "irot");
  const colors = own.find((one) => one?.name === "colr");
  if (!size) return undefined;
  const [width, height] = [head.getUint32(size.from + 4), head.getUint32(size.from + 8)];
  const isTurned = turn && head.getUint8(turn.from) % 2 === 1;
  return {
    size: isTurned ? { width: height, height: width } : { width, height },
    hasWideColors: colors !== undefined && isWide(head, colors),
  };
}

/** The number of those colours in a film's terms, and where their red lies in a profile's. */
const displayP3 = 12;
const leastRed = 0.48;

function isWide(head: DataView, { from }: Box): boolean {
  const start = from + 4;
  if (textAt(head, from) === "nclx") return head.getUint16(start) === displayP3;
  for (let left = head.getUint32(start + 128), tag = start + 132; left > 0; left--, tag += 12) {
    if (textAt(head, tag) !== "rXYZ") continue;
    return head.getInt32(start + head.getUint32(tag + 4) + 8) / 0x10000 > leastRed;
  }
  return false;
}

const textAt = (head: DataView, at: number): string =>
  String.fromCharCode(...[0, 1, 2, 3].map((offset) => head.getUint8(at + offset)));

function boxesIn(head: DataView, from: number, to: number): Box[] {
  const boxes: Box[] = [];
  for (let at = from; at + 8 <= to; ) {
    const length = head.getUint32(at);
    boxes.push({ name: textAt(head, at + 4), from: at + 8, to: at + length });
    // Others are the last one, or larger than what was read.
    if (length < 8) break;
    at += length;
  }
  return boxes;
}

/** Later versions of a box have longer numbers. */
const isLong = (head: DataView, { from }: Box): boolean => head.getUint8(from) > 0;

const idAt = (head: DataView, box: Box, at: number): number =>
  isLong(head, box) ? head.getUint32(at) : head.getUint16(at);

/** The places of a picture's properties among all, from 1. */
function propertiesOf(id: number, head: DataView, links: Box): number[] {
  const hasLongPlaces = head.getUint8(links.from + 3) % 2 === 1;
  let at = links.from + 8;
  for (let left = head.getUint32(links.from + 4); left > 0; left--) {
    const found = idAt(head, links, at);
    at += isLong(head, links) ? 4 : 2;
    const count = head.getUint8(at);
    at += 1;
    const places = Array.from({ length: count }, (_, index) =>
      // The first bit says that the property matters.
      hasLongPlaces ? head.getUint16(at + index * 2) & 0x7fff : head.getUint8(at + index) & 0x7f,
    );
    if (found === id) return places;
    at += count * (hasLongPlaces ? 2 : 1);
  }
  return [];
}
