import { showToast } from "../../../../components/overlay/showToast.ts";
import { AppStrings } from "../../../../l10n/AppStrings.ts";
import { labelled } from "../../../../l10n/labelled.ts";
import { shortFileName } from "../../../../records/parse/text/shortFileName.ts";
import type { PickedFile } from "./PickedFile.ts";

/** Leaves out files without content and names them: Telegram would refuse them, and all that goes out with them. */
export function withoutEmpty(files: readonly PickedFile[]): readonly PickedFile[] {
  for (const file of files) {
    if (file.size > 0) continue;
    showToast(labelled(shortFileName(file.name), AppStrings.t("failedFileEmpty")));
    file.dispose();
  }
  return files.filter(({ size }) => size > 0);
}
