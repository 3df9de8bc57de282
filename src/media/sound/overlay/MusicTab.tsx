import { useModels } from "../../../models/useModels.ts";
import { PlayButton } from "../PlayButton.tsx";
import { MusicCover } from "./MusicCover.tsx";
import styles from "./MusicTab.module.css";

/** What is left of the player at the window's edge when it was put aside. */
export function MusicTab() {
  const { music } = useModels();
  return (
    <PlayButton className={styles.tab} sound={music} size={20} onTap={() => music.toggleCurrent()}>
      <MusicCover />
    </PlayButton>
  );
}
