import {
  type BinlogEvent,
  decodeEvent,
  deletionType,
  encodeEvent,
  encryptionType,
  keyValueType,
  replacesFlag,
} from "./BinlogEvent.ts";
import { decryptBinlog } from "./decryptBinlog.ts";
import { decodeTlString, encodeTlString } from "./tlString.ts";

/**
 * The content of TDLib's database file `td.binlog`: numbered events, some of which are entries of a
 * store of keys and values. Only for files whose client is closed.
 */
export class Binlog {
  private readonly events = new Map<bigint, BinlogEvent>();
  private lastId = 0n;

  static parse(file: Buffer): Binlog {
    const binlog = new Binlog();
    let bytes = file;
    let at = 0;
    for (let next = decodeEvent(bytes, at); next; next = decodeEvent(bytes, at)) {
      at = next.end;
      if (next.event.type === encryptionType) {
        bytes = decryptBinlog(next.event.data, bytes.subarray(at));
        at = 0;
      } else {
        binlog.apply(next.event);
      }
    }
    return binlog;
  }

  /** The whole file, not encrypted: TDLib accepts that and encrypts it when it starts. */
  encode(): Buffer {
    return Buffer.concat([...this.events.values()].map(encodeEvent));
  }

  /** Adds an event under the next free number. */
  add(type: number, data: Buffer): void {
    this.apply({ id: this.lastId + 1n, type, flags: 0, data });
  }

  get(key: string): Buffer | undefined {
    return this.entry(key)?.value;
  }

  set(key: string, value: string | Uint8Array): void {
    const old = this.entry(key);
    const data = Buffer.concat([encodeTlString(key), encodeTlString(value)]);
    if (old) this.events.set(old.event.id, { ...old.event, data });
    else this.add(keyValueType, data);
  }

  private entry(key: string): { event: BinlogEvent; value: Buffer } | undefined {
    for (const event of this.events.values()) {
      if (event.type !== keyValueType) continue;
      const name = decodeTlString(event.data, 0);
      if (name.value.toString() === key) return { event, value: decodeTlString(event.data, name.end).value };
    }
    return undefined;
  }

  private apply(event: BinlogEvent): void {
    if (event.id > this.lastId) this.lastId = event.id;
    if (event.type === deletionType) this.events.delete(event.id);
    else this.events.set(event.id, { ...event, flags: event.flags & ~replacesFlag });
  }
}
