/** Also what is told as an unsigned number. */
export function int32(value: number): Buffer {
  // `| 0` keeps the low 32 bits, so 0xffffffff is written as -1, which has the same four bytes.
  const bytes = Buffer.alloc(4);
  bytes.writeInt32LE(value | 0);
  return bytes;
}

export function int64(value: number | bigint): Buffer {
  const bytes = Buffer.alloc(8);
  // Wraps a number from 2^63 up to its negative twin.
  bytes.writeBigInt64LE(BigInt.asIntN(64, BigInt(value)));
  return bytes;
}

export function float64(value: number): Buffer {
  const bytes = Buffer.alloc(8);
  bytes.writeDoubleLE(value);
  return bytes;
}
