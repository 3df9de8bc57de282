import { encodeJpeg } from "./encodeJpeg.ts";
import type { Picture } from "./Picture.ts";

/** What a painted JPEG takes at most; known before it is painted. */
export const jpegSize = (width: number, height: number) => Math.round(width * height * 0.1) + 3000;

/** The picture as a file of exactly the size that was announced; what follows a JPEG's end is ignored. */
export function jpegFile(picture: Picture): Uint8Array {
  const bytes = encodeJpeg(picture);
  const announced = jpegSize(picture.width, picture.height);
  if (bytes.length >= announced) return bytes;
  const padded = new Uint8Array(announced);
  padded.set(bytes);
  return padded;
}

export function toBase64(bytes: Uint8Array): string {
  let text = "";
  for (const byte of bytes) text += String.fromCharCode(byte);
  return btoa(text);
}

export const fromBase64 = (text: string): Uint8Array =>
  Uint8Array.from(atob(text), (char) => char.charCodeAt(0));
