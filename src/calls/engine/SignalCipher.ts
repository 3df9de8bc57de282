import type { SignalMessage } from "./Signal.ts";

type Bytes = Uint8Array<ArrayBuffer>;

/** A mark and the format's version. */
const head = Uint8Array.of(0x5a, 1);
const ivLength = 12;
const textStart = head.length + ivLength;

/**
 * Encrypts the signals with the key of the call, which only the two sides know: a server that relays them can't put
 * itself in between. Each direction has a key of its own, so that nothing can be thrown back at its sender.
 */
export class SignalCipher {
  private constructor(
    private readonly ownKey: CryptoKey,
    private readonly peerKey: CryptoKey,
  ) {}

  static async create(callKey: Bytes, isCaller: boolean): Promise<SignalCipher> {
    const secret = await crypto.subtle.importKey("raw", callKey, "HKDF", false, ["deriveKey"]);
    const keyOf = (sender: "caller" | "callee") =>
      crypto.subtle.deriveKey(
        {
          name: "HKDF",
          hash: "SHA-256",
          salt: new Uint8Array(),
          info: new TextEncoder().encode(`zelk call 1 ${sender}`),
        },
        secret,
        { name: "AES-GCM", length: 256 },
        false,
        ["encrypt", "decrypt"],
      );
    const [caller, callee] = await Promise.all([keyOf("caller"), keyOf("callee")]);
    return isCaller ? new SignalCipher(caller, callee) : new SignalCipher(callee, caller);
  }

  async seal(message: SignalMessage): Promise<Bytes> {
    const iv = crypto.getRandomValues(new Uint8Array(ivLength));
    const text = await pass(JSON.stringify(message), new CompressionStream("deflate-raw"));
    const sealed = await crypto.subtle.encrypt(
      { name: "AES-GCM", iv, additionalData: head },
      this.ownKey,
      text,
    );
    return new Uint8Array([...head, ...iv, ...new Uint8Array(sealed)]);
  }

  /** Undefined for what the other side didn't write, or not for this call. */
  async open(bytes: Bytes): Promise<SignalMessage | undefined> {
    if (head.some((byte, index) => bytes[index] !== byte)) return undefined;
    const iv = bytes.subarray(head.length, textStart);
    try {
      const text = await crypto.subtle.decrypt(
        { name: "AES-GCM", iv, additionalData: head },
        this.peerKey,
        bytes.subarray(textStart),
      );
      return JSON.parse(new TextDecoder().decode(await pass(text, new DecompressionStream("deflate-raw"))));
    } catch {
      return undefined;
    }
  }
}

function pass(content: BlobPart, through: CompressionStream | DecompressionStream): Promise<ArrayBuffer> {
  return new Response(new Blob([content]).stream().pipeThrough(through)).arrayBuffer();
}
