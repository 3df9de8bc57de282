import { type Cipher, createCipheriv, createDecipheriv, type Decipher } from "node:crypto";

const headerSize = 64;

/** Cuts a client's byte stream into packets. The stream is hidden under keys that its first bytes tell. */
export class ObfuscatedStream {
  private buffer = Buffer.alloc(0);
  private incoming: Decipher | null = null;
  private outgoing: Cipher | null = null;

  /** The packets that are complete now. */
  read(bytes: Buffer): Buffer[] {
    this.buffer = Buffer.concat([this.buffer, this.incoming?.update(bytes) ?? bytes]);
    if (!this.incoming && !this.open()) return [];
    const packets: Buffer[] = [];
    while (this.buffer.length >= 4) {
      // The highest bit asks for an early receipt, which may be left out.
      const end = 4 + (this.buffer.readUInt32LE(0) & 0x7fffffff);
      if (this.buffer.length < end) break;
      packets.push(this.buffer.subarray(4, end));
      this.buffer = this.buffer.subarray(end);
    }
    return packets;
  }

  write(packet: Buffer): Buffer {
    const length = Buffer.alloc(4);
    length.writeUInt32LE(packet.length);
    return this.outgoing!.update(Buffer.concat([length, packet]));
  }

  private open(): boolean {
    if (this.buffer.length < headerSize) return false;
    const header = this.buffer.subarray(0, headerSize);
    const reversed = Buffer.from(header.subarray(8, 56)).reverse();
    this.incoming = createDecipheriv("aes-256-ctr", header.subarray(8, 40), header.subarray(40, 56));
    this.outgoing = createCipheriv("aes-256-ctr", reversed.subarray(0, 32), reversed.subarray(32, 48));
    this.buffer = this.incoming.update(this.buffer).subarray(headerSize);
    return true;
  }
}
