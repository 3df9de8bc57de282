import { fileFormat, headLength } from "../../../../media/files/fileFormat.ts";

const exifMark = 0x45786966;
const orientationTag = 0x112;

/** Whether Telegram shows this file as it is seen here: it takes few formats, and forgets how the camera was held. */
export async function isAsShown(file: Blob): Promise<boolean> {
  const { ending } = (await fileFormat(file)) ?? {};
  if (ending === "png") return true;
  return ending === "jpg" && !isTurned(new DataView(await file.slice(0, headLength).arrayBuffer()));
}

function isTurned(head: DataView): boolean {
  try {
    for (let at = 2; head.getUint8(at) === 0xff; at += 2 + head.getUint16(at + 2)) {
      if (head.getUint16(at) !== 0xffe1 || head.getUint32(at + 4) !== exifMark) continue;
      const start = at + 10;
      const isLittle = head.getUint16(start) === 0x4949;
      const list = start + head.getUint32(start + 4, isLittle);
      for (let index = 0; index < head.getUint16(list, isLittle); index++) {
        const entry = list + 2 + index * 12;
        if (head.getUint16(entry, isLittle) === orientationTag)
          return head.getUint16(entry + 8, isLittle) > 1;
      }
    }
    return false;
  } catch (error) {
    // It breaks off, or says nothing more.
    if (error instanceof RangeError) return false;
    throw error;
  }
}
