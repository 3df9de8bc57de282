import { AppStrings } from "../../l10n/AppStrings.ts";
import { ExplainedError } from "../../l10n/ExplainedError.ts";
import type { Navigator } from "../../navigation/Navigator.ts";
import { deleteTemporary } from "../../platform/deleteTemporary.ts";
import { platform } from "../../platform/Platform.ts";
import { pickFiles } from "../../platform/pickFiles.ts";

/**
 * Lets the user choose a picture and crop it to a square. Gives the path of a temporary file; undefined when they left
 * it, an error when the file can't be read.
 */
export async function pickAvatar(navigator: Navigator): Promise<string | undefined> {
  const [file] = await pickFiles({ accept: "image/*,.heic,.heif" });
  if (!file) return undefined;
  if (file.size === 0) throw new ExplainedError(AppStrings.t("editProfileInvalidAvatarFile"));
  const { files } = platform();
  const path = await files.takeIn(file, file.name);
  try {
    return await navigator.push("imageEditor", { path, isSquareAvatar: true }, "dialog");
  } finally {
    void deleteTemporary(path);
  }
}
