import type { ThemeController } from "../../theme/ThemeController.ts";
import { ThemePack } from "../../theme/ThemePack.ts";
import type { AppIconController } from "../appIcon/AppIconController.ts";

/** Puts the whole look on the clipboard, for another installation. Gives the key of what to tell the user. */
export async function copyThemeLink(theme: ThemeController, appIcons: AppIconController) {
  try {
    await navigator.clipboard.writeText(ThemePack.capture(theme, appIcons).toShareLink());
    return "themePackCopied";
  } catch {
    return "topicPostContentActionFailed";
  }
}
