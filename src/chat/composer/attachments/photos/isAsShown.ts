import { fileFormat, headLength } from "../../../../media/files/fileFormat.ts";

const exifMark = 0x45786966;
const orientationTag = 0x112;
const pngPixels = 0x49444154;
const pngExif = 0x65584966;

/** Whether Telegram shows this file as it is seen here: it takes few formats, and forgets how the camera was held. */
export async function isAsShown(file: Blob): Promise<boolean> {
  const { ending } = (await fileFormat(file)) ?? {};
  if (ending !== "png" && ending !== "jpg") return false;
  const head = new DataView(await file.slice(0, headLength).arrayBuffer());
  try {
    const notes = ending === "png" ? notesInPng(head) : notesInJpeg(head);
    return notes === undefined || !isTurned(head, notes);
  } catch (error) {
    // It breaks off, or says nothing more.
    if (error instanceof RangeError) return true;
    throw error;
  }
}

function notesInPng(head: DataView): number | undefined {
  for (let at = 8; head.getUint32(at + 4) !== pngPixels; at += 12 + head.getUint32(at))
    if (head.getUint32(at + 4) === pngExif) return at + 8;
  return undefined;
}

function notesInJpeg(head: DataView): number | undefined {
  for (let at = 2; head.getUint8(at) === 0xff; at += 2 + head.getUint16(at + 2))
    if (head.getUint16(at) === 0xffe1 && head.getUint32(at + 4) === exifMark) return at + 10;
  return undefined;
}

function isTurned(head: DataView, start: number): boolean {
  const isLittle = head.getUint16(start) === 0x4949;
  const list = start + head.getUint32(start + 4, isLittle);
  for (let index = 0; index < head.getUint16(list, isLittle); index++) {
    const entry = list + 2 + index * 12;
    if (head.getUint16(entry, isLittle) === orientationTag) return head.getUint16(entry + 8, isLittle) > 1;
  }
  return false;
}
