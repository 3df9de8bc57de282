import { oneLine } from "../../../base/oneLine.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { MessageMusic } from "../../../records/MessageMedia.ts";

/** What a piece of music is called, on one line. */
export function musicName({ title, performer }: MessageMusic): string {
  return oneLine(title) || oneLine(performer) || AppStrings.t("profileDetailMusic");
}
