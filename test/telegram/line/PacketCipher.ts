import { createCipheriv, createDecipheriv, createHash, randomBytes } from "node:crypto";

/** How MTProto 2.0 encrypts one packet between a client and a server that share a key. */
export class PacketCipher {
  /** What the client's packets begin with. */
  readonly keyId: Buffer;

  constructor(private readonly authKey: Buffer) {
    this.keyId = createHash("sha1").update(authKey).digest().subarray(12, 20);
  }

  decrypt(packet: Buffer): Buffer {
    const { key, iv } = this.derive(packet.subarray(8, 24), fromClient);
    // The transport may add a few bytes of its own.
    const size = (packet.length - 24) & ~15;
    return runIge(packet.subarray(24, 24 + size), key, iv, false);
  }

  encrypt(content: Buffer): Buffer {
    const padded = Buffer.concat([content, randomBytes(12 + ((20 - (content.length % 16)) % 16))]);
    const hash = sha256(this.authKey.subarray(88 + fromServer, 120 + fromServer), padded);
    const packetKey = hash.subarray(8, 24);
    const { key, iv } = this.derive(packetKey, fromServer);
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
const fromClient = 0;
const fromServer = 8;

function sha256(...parts: Buffer[]): Buffer {
  const hash = createHash("sha256");
  for (const part of parts) hash.update(part);
  return hash.digest();
}

/** AES in its mode IGE, which Node lacks: each block is mixed with both neighbours before it. */
function runIge(input: Buffer, key: Buffer, iv: Buffer, isEncrypting: boolean): Buffer {
  const aes = isEncrypting
    ? createCipheriv("aes-256-ecb", key, null).setAutoPadding(false)
    : createDecipheriv("aes-256-ecb", key, null).setAutoPadding(false);
  const output = Buffer.alloc(input.length);
  const mixed = Buffer.alloc(16);
  let before = iv.subarray(isEncrypting ? 0 : 16, isEncrypting ? 16 : 32);
  let after = iv.subarray(isEncrypting ? 16 : 0, isEncrypting ? 32 : 16);
  for (let at = 0; at < input.length; at += 16) {
    const block = input.subarray(at, at + 16);
    for (let index = 0; index < 16; index++) mixed[index] = block[index]! ^ before[index]!;
    const result = aes.update(mixed);
    for (let index = 0; index < 16; index++) output[at + index] = result[index]! ^ after[index]!;
    before = output.subarray(at, at + 16);
    after = block;
  }
  return output;
}
