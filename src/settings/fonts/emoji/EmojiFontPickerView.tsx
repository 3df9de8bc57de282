/*
 * Loads the catalogue of emoji fonts and shows its entries in a picker, behind a fixed option for
 * the system's font. A tap is matched by id against the loaded entries: a hit goes through the
 * download hook to the theme, and anything else stands for the system font. The mark in the list
 * follows the theme's own key, so it moves when the theme changes and not with the tap.
 */
import { useLoaded } from "../../../base/useLoaded.ts";
import { dotted } from "../../../l10n/dotted.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { systemEmojiFont } from "../../../theme/fonts/EmojiFontChoice.ts";
import type { EmojiFontManifestEntry } from "../../../theme/fonts/emojiFontManifest.ts";
import text from "../../../theme/text.module.css";
import { useTheme, useThemeController } from "../../../theme/useTheme.ts";
import type { FontOption } from "../picker/FontOption.ts";
import { FontPicker } from "../picker/FontPicker.tsx";
import { useFontDownload } from "../picker/useFontDownload.ts";
import styles from "./EmojiFontPickerView.module.css";
import { EmojiPreview } from "./EmojiPreview.tsx";

/** The look of all emoji: the system's, or a font from the catalogue, which holds once it is there. */
export function EmojiFontPickerView() {
  const { l10n } = useL10n();
  const theme = useThemeController();
  const download = useFontDownload();
  const chosenId = useTheme(({ emojiFontChoice }) => emojiFontChoice.key);
  const { value, hasFailed, reload } = useLoaded(() => theme.loadEmojiFonts());
  const system: FontOption = {
    id: systemEmojiFont.key,
    title: systemEmojiFont.label,
    detail: l10n("appearanceSystemEmojiFont"),
    leading: <EmojiPreview fontKey={systemEmojiFont.key} />,
  };
  const choose = async (option: FontOption) => {
    const entry = value?.find(({ key }) => key === option.id);
    if (entry) {
      // While one font is on its way, a tap on another does nothing. After a failure the option is
      // cleared again, so the same tap is a new try.
      if (!download.option) await download.run(option, (options) => theme.setEmojiFont(entry, options));
    } else {
      // This needs no download, so it holds at once, and what is still running is aborted.
      theme.useSystemEmojiFont();
      download.cancel();
    }
  };
  return (
    <FontPicker
      title="appearanceEmojiFont"
      options={value && [system, ...value.map(optionOf)]}
      hasFailed={hasFailed}
      onRetry={() => void reload()}
      chosenId={chosenId}
      onChoose={(option) => void choose(option)}
      download={download}
    >
      {value?.length !== 0 && (
        <p className={`${styles.note} ${text.footnote}`}>{l10n("appearanceEmojiFontCatalogDescription")}</p>
      )}
    </FontPicker>
  );
}

/**
 * The entry's key becomes the option's id, by which a tap finds the entry again and the preview
 * its picture.
 */
function optionOf({ key, label, license, emojiVersion }: EmojiFontManifestEntry): FontOption {
  const detail = dotted(license, emojiVersion && `Emoji ${emojiVersion}`);
  return { id: key, title: label, detail, leading: <EmojiPreview fontKey={key} /> };
}
