import { useL10n } from "../../l10n/useL10n.ts";
import text from "../text.module.css";
import type { ChatWallpaper } from "./ChatWallpapers.ts";
import { WallpaperCanvas } from "./WallpaperCanvas.tsx";
import styles from "./WallpaperPreviewTile.module.css";

interface Properties {
  readonly wallpaper: ChatWallpaper;
  readonly selected: boolean;
  readonly onTap: () => void;
}

export function WallpaperPreviewTile({ wallpaper, selected, onTap }: Properties) {
  const { l10n } = useL10n();
  return (
    <button type="button" className={styles.tile} aria-pressed={selected} onClick={onTap}>
      <span className={styles.frame}>
        <WallpaperCanvas wallpaper={wallpaper} className={styles.picture} />
      </span>
      <span className={`${styles.label} ${text.caption}`}>{l10n(wallpaper.labelKey)}</span>
    </button>
  );
}
