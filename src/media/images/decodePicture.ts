import { decodeHeic, isHeic } from "./decodeHeic.ts";

/** A picture file's pixels, upright. For workers: a large photo takes most of a second. */
export async function decodePicture(file: Blob): Promise<ImageBitmap> {
  return (await isHeic(file)) ? decodeHeic(file) : createImageBitmap(file);
}
