import { decodeBase64, encodeBase64Url } from "./base64.ts";

/** One signed-in Telegram session, as a session string carries it. */
export interface SessionRecord {
  readonly dcId: number;
  readonly apiId: number;
  readonly userId: number;
  readonly authKey: Uint8Array;
  readonly isBot: boolean;
}

/** Byte positions in the record; byte 5 marks Telegram's test servers, which the program doesn't use. */
const apiIdAt = 1;
const authKeyAt = 6;
const userIdAt = 262;
const isBotAt = 270;
const recordSize = 271;
export const authKeySize = 256;

/** TDLib treats a larger user id as invalid. */
const maxUserId = 2 ** 40 - 1;

/** The URL-safe Base64 text, without padding. */
export function encodeSessionString(record: SessionRecord): string {
  const bytes = new Uint8Array(recordSize);
  const view = new DataView(bytes.buffer);
  view.setUint8(0, record.dcId);
  view.setUint32(apiIdAt, record.apiId);
  bytes.set(record.authKey, authKeyAt);
  view.setBigUint64(userIdAt, BigInt(record.userId));
  view.setUint8(isBotAt, record.isBot ? 1 : 0);
  return encodeBase64Url(bytes);
}

/** Accepts surrounding blanks, both Base64 alphabets, and missing or partial padding. */
export function decodeSessionString(text: string): SessionRecord {
  const trimmed = text.trim();
  if (trimmed === "") throw new Error("TDLib session string is empty");
  const bytes = decodeBytes(trimmed);
  if (bytes.length !== recordSize) {
    throw new Error(`TDLib session string decoded size is ${bytes.length}, expected ${recordSize}`);
  }
  const view = new DataView(bytes.buffer);
  const dcId = view.getUint8(0);
  const apiId = view.getUint32(apiIdAt);
  const userId = view.getBigUint64(userIdAt);
  const authKey = bytes.slice(authKeyAt, authKeyAt + authKeySize);
  if (dcId === 0) throw new Error("TDLib session string has invalid DC id");
  if (apiId === 0) throw new Error("TDLib session string has invalid API id");
  if (!isUserId(Number(userId))) throw new Error("TDLib session string has invalid user id");
  if (authKey.every((byte) => byte === 0)) throw new Error("TDLib session string has an empty auth key");
  return { dcId, apiId, userId: Number(userId), authKey, isBot: view.getUint8(isBotAt) !== 0 };
}

export function isUserId(value: number): boolean {
  return Number.isInteger(value) && value > 0 && value <= maxUserId;
}

function decodeBytes(text: string): Uint8Array<ArrayBuffer> {
  try {
    // The decoder would skip blanks inside the text.
    if (/\s/.test(text)) throw new Error("The text has blanks inside");
    return decodeBase64(text);
  } catch (error) {
    throw new Error("TDLib session string is not valid base64url", { cause: error });
  }
}
