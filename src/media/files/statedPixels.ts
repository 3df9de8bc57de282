/** How many pixels a picture has, as its file's beginning says; 0 if it doesn't, or for formats that browsers limit. */
export function statedPixels(head: DataView, ending: string): number {
  try {
    if (ending === "png") return head.getUint32(16) * head.getUint32(20);
    if (ending === "gif") return head.getUint16(6, true) * head.getUint16(8, true);
    if (ending === "bmp") return pixelsOfBitmap(head);
    return ending === "jpg" ? pixelsOfJpeg(head) : 0;
  } catch (error) {
    // It breaks off, or says it later.
    if (error instanceof RangeError) return 0;
    throw error;
  }
}

function pixelsOfBitmap(head: DataView): number {
  // The oldest kind has smaller numbers.
  if (head.getUint32(14, true) === 12) return head.getUint16(18, true) * head.getUint16(20, true);
  return Math.abs(head.getInt32(18, true) * head.getInt32(22, true));
}

function pixelsOfJpeg(head: DataView): number {
  for (let at = 2; head.getUint8(at) === 0xff; at += 2 + head.getUint16(at + 2)) {
    const mark = head.getUint8(at + 1);
    // Three of these sixteen are tables.
    if (mark >= 0xc0 && mark <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(mark))
      return head.getUint16(at + 5) * head.getUint16(at + 7);
  }
  return 0;
}
