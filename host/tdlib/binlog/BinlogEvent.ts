import { crc32 } from "node:zlib";

/** One record of TDLib's database file `td.binlog`. All its integers are little-endian. */
export interface BinlogEvent {
  readonly id: bigint;
  readonly type: number;
  readonly flags: number;
  readonly data: Buffer;
}

export const deletionType = -2;
export const encryptionType = -3;
export const keyValueType = 0x4327;

/** Flag of an event that takes the place of the earlier one with its id. */
export const replacesFlag = 1;

const headerSize = 28;
const checksumSize = 4;
const minEventSize = headerSize + checksumSize;
const maxEventSize = 2 ** 24;

export function encodeEvent(event: BinlogEvent): Buffer {
  const size = minEventSize + event.data.length;
  const bytes = Buffer.alloc(size);
  bytes.writeUInt32LE(size, 0);
  bytes.writeBigUInt64LE(event.id, 4);
  bytes.writeInt32LE(event.type, 12);
  bytes.writeInt32LE(event.flags, 16);
  event.data.copy(bytes, headerSize);
  bytes.writeUInt32LE(crc32(bytes.subarray(0, size - checksumSize)), size - checksumSize);
  return bytes;
}

/** Undefined where the file ends inside the event, as it may after a crash. */
export function decodeEvent(bytes: Buffer, at: number): { event: BinlogEvent; end: number } | undefined {
  if (at + 4 > bytes.length) return undefined;
  const size = bytes.readUInt32LE(at);
  if (size < minEventSize || size > maxEventSize || size % 4 !== 0) {
    throw new Error("The TDLib database file is damaged: an event has an impossible size");
  }
  const end = at + size;
  if (end > bytes.length) return undefined;
  const checksumAt = end - checksumSize;
  if (crc32(bytes.subarray(at, checksumAt)) !== bytes.readUInt32LE(checksumAt)) {
    throw new Error("The TDLib database file is damaged: an event has a wrong checksum");
  }
  const event = {
    id: bytes.readBigUInt64LE(at + 4),
    type: bytes.readInt32LE(at + 12),
    flags: bytes.readInt32LE(at + 16),
    data: bytes.subarray(at + headerSize, checksumAt),
  };
  return { event, end };
}
