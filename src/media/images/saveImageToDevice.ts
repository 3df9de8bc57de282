import type { GalleryAnswer } from "../../../protocol/NativeChannels.ts";
import { platform } from "../../platform/Platform.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import type { TdFileCenter } from "../../tdlib/files/TdFileCenter.ts";

const refusals: Readonly<Record<Exclude<GalleryAnswer, "saved">, string>> = {
  missing: "download_failed",
  accessDenied: "Permission to access the gallery is denied.",
  notEnoughSpace: "Not enough space for storage.",
  unsupportedFormat: "Unsupported file formats.",
};

/** Adds a picture to the album "Zelk", downloaded first if need be. Gives null, or why it isn't there. */
export async function saveImageToDevice(
  files: Pick<TdFileCenter, "path">,
  image: TdFileRef,
): Promise<string | null> {
  const path = await files.path(image.id);
  return path ? addToGallery(path) : refusals.missing;
}

/** The same for one of the program's own files. */
export async function addToGallery(path: string): Promise<string | null> {
  try {
    const answer = await platform().channels["zelk/gallery"].add(path);
    return answer === "saved" ? null : refusals[answer];
  } catch {
    return "An unexpected error has occurred.";
  }
}
