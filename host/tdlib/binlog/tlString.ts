/** A text or byte string as TDLib stores it: length, bytes, zeros up to a multiple of four. */
export function encodeTlString(value: string | Uint8Array): Buffer {
  const bytes = Buffer.from(value as Uint8Array);
  const prefix = encodeLength(bytes.length);
  const size = prefix.length + bytes.length;
  return Buffer.concat([prefix, bytes], size + padding(size));
}

function encodeLength(length: number): Buffer {
  if (length < 254) return Buffer.of(length);
  if (length >= 2 ** 24) throw new Error("A string for the TDLib database file is too long");
  const prefix = Buffer.of(254, 0, 0, 0);
  prefix.writeUIntLE(length, 1, 3);
  return prefix;
}

/** The string at a position, and where the next value begins. */
export function decodeTlString(bytes: Buffer, at: number): { value: Buffer; end: number } {
  const first = bytes[at];
  const short = first !== undefined && first < 254;
  if (first === undefined || first === 255 || (!short && at + 4 > bytes.length)) throw cutShort();
  const start = at + (short ? 1 : 4);
  const length = short ? first : bytes.readUIntLE(at + 1, 3);
  const end = start + length;
  if (end > bytes.length) throw cutShort();
  return { value: bytes.subarray(start, end), end: end + padding(end - at) };
}

function padding(size: number): number {
  return (4 - (size % 4)) % 4;
}

function cutShort(): Error {
  return new Error("The TDLib database file is damaged: a string is cut short");
}
