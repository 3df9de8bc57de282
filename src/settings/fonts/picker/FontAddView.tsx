/*
 * Lists the installed fonts and those of the web catalogue together, and closes the page with the
 * id of the one chosen. The id is also the stored form of the family, so whoever opened the page
 * can keep it as it is.
 */
import { useLoaded } from "../../../base/useLoaded.ts";
import { useClosePage } from "../../../navigation/usePage.ts";
import { decodeGoogleFontFamily } from "../../../theme/fonts/fontFamilies.ts";
import { SystemFontCatalog } from "../../../theme/fonts/SystemFontCatalog.ts";
import { useThemeController } from "../../../theme/useTheme.ts";
import type { FontOption } from "./FontOption.ts";
import { FontPicker } from "./FontPicker.tsx";
import { downloadedFamilies, textFontOptions } from "./textFontOptions.ts";
import { useFontDownload } from "./useFontDownload.ts";

/** Lets the user choose one of all fonts. One from the web is given out only once it is there. */
export function FontAddView() {
  const { webFonts } = useThemeController();
  const close = useClosePage();
  const download = useFontDownload();
  const { value, hasFailed, reload } = useLoaded(async () =>
    textFontOptions(
      await SystemFontCatalog.loadFonts(),
      webFonts.families,
      await downloadedFamilies(webFonts),
    ),
  );
  // An installed font closes the page at once, even during a download, which then goes on. A web
  // font closes it only if run returns true: after a failure, a cancel or leaving the page it is
  // false, and close isn't called.
  const choose = async (option: FontOption) => {
    const webFamily = decodeGoogleFontFamily(option.id);
    if (!webFamily) close(option.id);
    else if (!download.option && (await download.run(option, (options) => webFonts.load(webFamily, options))))
      close(option.id);
  };
  return (
    <FontPicker
      title="appearanceAddFont"
      options={value}
      hasFailed={hasFailed}
      onRetry={() => void reload()}
      onChoose={(option) => void choose(option)}
      download={download}
      isSearchable
    />
  );
}
