import { createDecipheriv, createHmac, pbkdf2Sync, timingSafeEqual } from "node:crypto";
import { decodeTlString } from "./tlString.ts";

/** TDLib encrypts its file with this key when the program gives none, as ours does. */
const defaultKey = "cucumber";

/**
 * Everything behind the event that announces the encryption is one stream; the event's data holds
 * flags, salt, start vector and a hash to recognise the key.
 */
export function decryptBinlog(announcement: Buffer, encrypted: Buffer): Buffer {
  const salt = decodeTlString(announcement, 4);
  const iv = decodeTlString(announcement, salt.end);
  const hash = decodeTlString(announcement, iv.end);
  const key = pbkdf2Sync(defaultKey, salt.value, 2, 32, "sha256");
  const expected = createHmac("sha256", key).update("cucumbers everywhere").digest();
  if (iv.value.length !== 16 || hash.value.length !== 32) {
    throw new Error("The TDLib database file is damaged: its encryption can't be read");
  }
  if (!timingSafeEqual(expected, hash.value)) {
    throw new Error("The TDLib database file is encrypted with another key");
  }
  return createDecipheriv("aes-256-ctr", key, iv.value).update(encrypted);
}
