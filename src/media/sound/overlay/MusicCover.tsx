import { useSelector } from "../../../base/useSelector.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { PictureFilesContext } from "../../../components/pictures/PictureFiles.ts";
import { TDImage } from "../../../components/pictures/TDImage.tsx";
import { useModels } from "../../../models/useModels.ts";
import styles from "./MusicCover.module.css";

/** The current track's cover, also when it belongs to another account than the active one. */
export function MusicCover() {
  const { music } = useModels();
  const account = useSelector(music, (player) => player.account);
  const cover = useSelector(music, (player) => player.current?.music.cover);
  return (
    <span className={styles.cover}>
      {cover && account ? (
        <PictureFilesContext value={account.files}>
          <TDImage image={cover} />
        </PictureFilesContext>
      ) : (
        <AppIcon icon="musicNoteSolid" size={22} />
      )}
    </span>
  );
}
