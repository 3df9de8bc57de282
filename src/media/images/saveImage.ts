import { showToast } from "../../components/overlay/showToast.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import type { TdFileCenter } from "../../tdlib/files/TdFileCenter.ts";
import { saveImageToDevice } from "./saveImageToDevice.ts";

/** Saves a picture and says what became of it, if the view is still there that was asked to. */
export async function saveImage(
  files: Pick<TdFileCenter, "path">,
  image: TdFileRef,
  isShown: () => boolean,
): Promise<void> {
  const refusal = await saveImageToDevice(files, image);
  if (!isShown()) return;
  showToast(refusal === null ? "chatImageSaved" : AppStrings.t("chatImageSaveFailed", { value1: refusal }));
}
