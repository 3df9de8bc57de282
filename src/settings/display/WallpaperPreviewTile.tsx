/*
 * Shows one wallpaper as a small picture with its name, to be picked like a radio button. The tile
 * holds no state: the caller says whether it is selected and acts on the tap.
 */
import { classNames } from "../../base/classNames.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import type { ChatWallpaper } from "../../theme/wallpaper/ChatWallpapers.ts";
import { WallpaperCanvas } from "../../theme/wallpaper/WallpaperCanvas.tsx";
import styles from "./WallpaperPreviewTile.module.css";

interface Properties {
  readonly wallpaper: ChatWallpaper;
  /**
   * Reaches the button as aria-checked and sets no class, so a style for the chosen tile has to go
   * by that attribute.
   */
  readonly selected: boolean;
  readonly onTap: () => void;
}

export function WallpaperPreviewTile({ wallpaper, selected, onTap }: Properties) {
  const { l10n } = useL10n();
  return (
    <Pressable className={styles.tile} role="radio" aria-checked={selected} onTap={onTap}>
      <span className={styles.frame}>
        <WallpaperCanvas wallpaper={wallpaper} className={styles.picture} />
      </span>
      <span className={classNames(styles.label, text.caption)}>{l10n(wallpaper.labelKey)}</span>
    </Pressable>
  );
}
