import { createCipheriv, createDecipheriv } from "node:crypto";

/** AES in its mode IGE, which Node lacks: each block is mixed with both neighbours before it. */
export function runIge(input: Buffer, key: Buffer, iv: Buffer, isEncrypting: boolean): Buffer {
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
