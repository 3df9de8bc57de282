import type { GalleryAnswer } from "../../../protocol/NativeChannels.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { refusalText } from "../../l10n/refusalText.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { platform } from "../../platform/Platform.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import type { TdFileCenter } from "../../tdlib/files/TdFileCenter.ts";

const refusals: Readonly<Record<Exclude<GalleryAnswer, "saved">, TextKey>> = {
  missing: "fileDetailDownloadFailed",
  accessDenied: "chatImageSaveDenied",
  notEnoughSpace: "chatImageSaveNoRoom",
  unsupportedFormat: "chatImageSaveUnknownFormat",
};

/** Adds a picture to the album "Zelk", downloaded first if need be. Gives null, or in words why it isn't there. */
export async function saveImageToDevice(
  files: Pick<TdFileCenter, "path">,
  image: TdFileRef,
): Promise<string | null> {
  const path = await files.path(image.id);
  return path ? addToGallery(path) : AppStrings.t(refusals.missing);
}

/** The same for one of the program's own files. */
export async function addToGallery(path: string): Promise<string | null> {
  try {
    const answer = await platform().channels["zelk/gallery"].add(path);
    return answer === "saved" ? null : AppStrings.t(refusals[answer]);
  } catch (error) {
    return refusalText(error);
  }
}
