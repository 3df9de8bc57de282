import { decodeTlString } from "../../../host/tdlib/binlog/tlString.ts";

/** Reads what the library sends, value by value. */
export class TlReader {
  private at = 0;

  constructor(private readonly bytes: Buffer) {}

  int32(): number {
    this.at += 4;
    return this.bytes.readInt32LE(this.at - 4);
  }

  /** A constructor's or method's number, as the schema writes it. */
  constructorId(): string {
    return (this.int32() >>> 0).toString(16).padStart(8, "0");
  }

  int64(): bigint {
    this.at += 8;
    return this.bytes.readBigInt64LE(this.at - 8);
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
