import { createHash, randomBytes } from "node:crypto";
import { runIge } from "./runIge.ts";

/** How MTProto 2.0 encrypts one packet between two sides that share a key: a client and a server, or two people. */
export class PacketCipher {
  /** What the packets begin with. */
  readonly keyId: Buffer;
  private readonly reads: number;
  private readonly writes: number;

  constructor(
    private readonly authKey: Buffer,
    /** The other side asked for the key, as clients do. */
    isAnswering = true,
  ) {
    [this.reads, this.writes] = isAnswering ? [fromAsker, fromAnswerer] : [fromAnswerer, fromAsker];
    this.keyId = createHash("sha1").update(authKey).digest().subarray(12, 20);
  }

  decrypt(packet: Buffer): Buffer {
    const { key, iv } = this.derive(packet.subarray(8, 24), this.reads);
    // The transport may add a few bytes of its own.
    const size = (packet.length - 24) & ~15;
    return runIge(packet.subarray(24, 24 + size), key, iv, false);
  }

  encrypt(content: Buffer): Buffer {
    const padded = Buffer.concat([content, randomBytes(12 + ((20 - (content.length % 16)) % 16))]);
    const hash = sha256(this.authKey.subarray(88 + this.writes, 120 + this.writes), padded);
    const packetKey = hash.subarray(8, 24);
    const { key, iv } = this.derive(packetKey, this.writes);
    return Buffer.concat([this.keyId, packetKey, runIge(padded, key, iv, true)]);
  }

  private derive(packetKey: Buffer, x: number): { key: Buffer; iv: Buffer } {
    const a = sha256(packetKey, this.authKey.subarray(x, x + 36));
    const b = sha256(this.authKey.subarray(40 + x, 76 + x), packetKey);
    return {
      key: Buffer.concat([a.subarray(0, 8), b.subarray(8, 24), a.subarray(24, 32)]),
      iv: Buffer.concat([b.subarray(0, 8), a.subarray(8, 24), b.subarray(24, 32)]),
    };
  }
}

/** Each direction takes another part of the key. */
const fromAsker = 0;
const fromAnswerer = 8;

function sha256(...parts: Buffer[]): Buffer {
  const hash = createHash("sha256");
  for (const part of parts) hash.update(part);
  return hash.digest();
}
