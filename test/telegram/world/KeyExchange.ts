import { createDiffieHellmanGroup, createHash } from "node:crypto";

const group = "modp14";
const keySize = 256;

/** In which numbers clients and other people agree on keys. */
export const keyGroup = () => {
  const { prime, generator } = numbersOf();
  return { g: generator, p: prime };
};

function numbersOf(): { readonly prime: Buffer; readonly generator: number } {
  const exchange = createDiffieHellmanGroup(group);
  return { prime: exchange.getPrime(), generator: exchange.getGenerator().at(-1)! };
}

/** What two sides share after an exchange. */
export interface SharedKey {
  readonly key: Buffer;
  /** Both sides compare it. */
  readonly fingerprint: bigint;
}

/** Another person's side of a key exchange: Telegram passes on what is said, and can't know the key. */
export class KeyExchange {
  private readonly secret = createDiffieHellmanGroup(group);
  readonly publicKey: Buffer;

  constructor() {
    this.publicKey = atFullLength(this.secret.generateKeys());
  }

  agree(theirs: Buffer): SharedKey {
    const key = atFullLength(this.secret.computeSecret(theirs));
    return { key, fingerprint: createHash("sha1").update(key).digest().readBigInt64LE(12) };
  }
}

const atFullLength = (number: Buffer) => Buffer.concat([Buffer.alloc(keySize - number.length), number]);
