import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showToast } from "../../components/overlay/showToast.ts";
import { ThemePack } from "../../theme/ThemePack.ts";

type ApplyTheme = (pack: ThemePack) => Promise<void>;

let applyTheme: ApplyTheme | undefined;

/** Says how a shared look becomes the user's. */
export function connectThemeLinks(apply: ApplyTheme): void {
  applyTheme = apply;
}

/** False for a link that isn't a shared look. */
export async function openThemeLink(link: string): Promise<boolean> {
  const pack = ThemePack.tryParseLink(link);
  if (!pack || !applyTheme) return false;
  const isWanted = await confirmDialog({
    title: "themePackApplyTitle",
    message: "themePackApplyMessage",
    confirmText: "themePackApplyConfirm",
  });
  if (!isWanted) return true;
  await applyTheme(pack);
  showToast("themePackApplied");
  return true;
}
