import type { ReactNode } from "react";
import styles from "./ChatWallpaperLayer.module.css";
import { ChatWallpapers } from "./ChatWallpapers.ts";
import { WallpaperCanvas } from "./WallpaperCanvas.tsx";

/** Fills the space it is given with the wallpaper and lays its children over it. */
export function ChatWallpaperLayer({ wallpaperId, children }: { wallpaperId: string; children?: ReactNode }) {
  return (
    <div className={styles.layer}>
      <WallpaperCanvas wallpaper={ChatWallpapers.byId(wallpaperId)} className={styles.picture} />
      <div className={styles.content} data-ground="wallpaper">
        {children}
      </div>
    </div>
  );
}
