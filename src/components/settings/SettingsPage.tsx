import type { ReactNode } from "react";
import { useTheme } from "../../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../../theme/wallpaper/ChatWallpaperLayer.tsx";
import { NavHeader } from "../NavHeader.tsx";
import styles from "./SettingsPage.module.css";

interface SettingsPageProps {
  /** Key or text. */
  title: string;
  showBack?: boolean;
  /** Instead of closing the page. */
  onBack?: () => void;
  /** Beside the title. */
  trailing?: ReactNode;
  /** Cards, one below the other. */
  children: ReactNode;
}

/** The frame that all settings screens share. */
export function SettingsPage({ title, showBack, onBack, trailing, children }: SettingsPageProps) {
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <div className={styles.page}>
        <NavHeader title={title} showBack={showBack} onBack={onBack} trailing={trailing} />
        <div className={styles.scroller}>
          <div className={styles.list}>{children}</div>
        </div>
      </div>
    </ChatWallpaperLayer>
  );
}
