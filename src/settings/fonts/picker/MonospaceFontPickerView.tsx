/*
 * Lets the user choose the font of code, and sets it in the theme before it is downloaded. Since
 * the choice comes first, giving up a download has to put the former one back, so the page
 * remembers it and hands the picker a cancel of its own. After a download the options are loaded
 * again, so that the font shows as downloaded.
 */
import { useRef } from "react";
import { useLoaded } from "../../../base/useLoaded.ts";
import { decodeGoogleFontFamily } from "../../../theme/fonts/fontFamilies.ts";
import { SystemFontCatalog } from "../../../theme/fonts/SystemFontCatalog.ts";
import { useTheme, useThemeController } from "../../../theme/useTheme.ts";
import type { FontOption } from "./FontOption.ts";
import { FontPicker } from "./FontPicker.tsx";
import { chooseMonospaceFont, chosenMonospaceId, monospaceFontOptions } from "./monospaceFontOptions.ts";
import { downloadedFamilies } from "./textFontOptions.ts";
import { useFontDownload } from "./useFontDownload.ts";

/** The font of code. It holds at once; until it is there, the system's own stands in for it. */
export function MonospaceFontPickerView() {
  const theme = useThemeController();
  const { webFonts } = theme;
  const download = useFontDownload();
  const chosenId = useTheme(chosenMonospaceId);
  const before = useRef(chosenId);
  const { value, hasFailed, reload } = useLoaded(async () =>
    monospaceFontOptions(
      await SystemFontCatalog.loadFonts(),
      new Set(webFonts.families),
      await downloadedFamilies(webFonts),
    ),
  );
  const choose = async (option: FontOption) => {
    // A second tap on the font that is loading would begin its download anew.
    if (option.id === download.option?.id) return;
    // Of several that were begun, giving up leads back to before the first.
    if (!download.option) before.current = chosenId;
    // Stays in force even if the download fails, as only cancel goes back.
    chooseMonospaceFont(theme, option.id);
    const webFamily = decodeGoogleFontFamily(option.id);
    // An earlier download may go on to its end, but the page shows it no more.
    if (!webFamily) download.forget();
    else if (await download.run(option, (options) => webFonts.load(webFamily, options))) void reload();
  };
  // From the system's font to Fira Code and, while that loads, to Space Mono: cancel leads back to
  // the system's, not to Fira Code.
  const cancel = () => {
    download.cancel();
    chooseMonospaceFont(theme, before.current);
  };
  return (
    <FontPicker
      title="appearanceMonospaceFont"
      options={value}
      hasFailed={hasFailed}
      onRetry={() => void reload()}
      chosenId={chosenId}
      onChoose={(option) => void choose(option)}
      download={{ ...download, cancel }}
    />
  );
}
