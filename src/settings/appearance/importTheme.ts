import type { AppModels } from "../../models/AppModels.ts";
import type { Navigator } from "../../navigation/Navigator.ts";
import { ThemePack } from "../../theme/ThemePack.ts";

type Models = Pick<AppModels, "appIcons" | "platform" | "theme">;

/**
 * Takes over the look on the clipboard: a link, or what stands in one. Gives the key of what to tell the user;
 * undefined when they gave nothing.
 */
export async function importTheme({ theme, appIcons, platform }: Models, pages: Navigator) {
  const text = await clipboardText(pages);
  if (text === undefined) return undefined;
  const pack =
    ThemePack.tryParseLink(text, platform.settings.productDomain) ?? ThemePack.tryParsePayload(text);
  await pack?.apply(theme, appIcons);
  return pack ? "themePackApplied" : "themePackInvalid";
}

/** Who doesn't let the program read the clipboard can still paste. */
async function clipboardText(pages: Navigator): Promise<string | undefined> {
  try {
    return await navigator.clipboard.readText();
  } catch {
    return pages.push("editField", {
      title: "themePackTitle",
      text: "",
      hint: "themePackImportHint",
      isVerbatim: true,
    });
  }
}
