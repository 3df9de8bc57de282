import { bytesToHex } from "@noble/hashes/utils.js";
import { decodeBase64, encodeBase64Url } from "../../../protocol/base64.ts";

/** Bytes of the key alone; a first byte before it tells how the connection disguises itself. */
const keySize = 16;
const paddedMark = 0xdd;
const webMark = 0xee;

/**
 * An MTProto proxy's secret in the form that TDLib gives back, or null when it is none. It comes in
 * hexadecimal or Base64, with either alphabet.
 */
export function normalizeSecret(text: string): string | null {
  const bytes = decode(text.trim());
  if (!bytes) return null;
  const isKey = bytes.length === keySize;
  const isPadded = bytes.length === keySize + 1 && bytes[0] === paddedMark;
  // It names the web site that the connection looks like.
  const isWeb = bytes.length > keySize + 1 && bytes[0] === webMark;
  if (isWeb) return encodeBase64Url(bytes);
  return isKey || isPadded ? bytesToHex(bytes) : null;
}

function decode(text: string): Uint8Array | null {
  if (/^([0-9a-f]{2})+$/i.test(text))
    return Uint8Array.from(text.match(/../g) ?? [], (pair) => Number.parseInt(pair, 16));
  if (!/^[\w+/-]+={0,2}$/.test(text)) return null;
  try {
    return decodeBase64(text);
  } catch {
    return null;
  }
}
