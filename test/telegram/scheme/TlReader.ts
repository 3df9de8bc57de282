import { decodeTlString } from "../../../host/tdlib/binlog/tlString.ts";

/** Reads what the library sends, value by value. */
export class TlReader {
  private at = 0;

  constructor(private readonly bytes: Buffer) {}

  int32(): number {
    return this.take(4).readInt32LE();
  }

  /** A constructor's or method's number, for example. */
  uint32(): number {
    return this.take(4).readUInt32LE();
  }

  int64(): bigint {
    return this.take(8).readBigInt64LE();
  }

  float64(): number {
    return this.take(8).readDoubleLE();
  }

  string(): Buffer {
    const { value, end } = decodeTlString(this.bytes, this.at);
    this.at = end;
    return value;
  }

  /** What hasn't been read yet. */
  rest(): Buffer {
    return this.bytes.subarray(this.at);
  }

  take(size: number): Buffer {
    this.at += size;
    return this.bytes.subarray(this.at - size, this.at);
  }
}
