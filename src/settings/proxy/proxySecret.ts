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
  return isKey || isPadded ? [...bytes].map((byte) => byte.toString(16).padStart(2, "0")).join("") : null;
}

function decode(text: string): Uint8Array | null {
  if (/^([0-9a-f]{2})+$/i.test(text))
    return Uint8Array.from(text.match(/../g) ?? [], (pair) => Number.parseInt(pair, 16));
  if (!/^[\w+/-]+={0,2}$/.test(text)) return null;
  try {
    const base64 = text.replace(/=+$/, "").replaceAll("-", "+").replaceAll("_", "/");
    return Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
  } catch {
    return null;
  }
}

function encodeBase64Url(bytes: Uint8Array): string {
  const base64 = btoa(String.fromCharCode(...bytes));
  return base64.replaceAll("+", "-").replaceAll("/", "_").replace(/=+$/, "");
}
