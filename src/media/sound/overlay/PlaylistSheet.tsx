import { useSelector } from "../../../base/useSelector.ts";
import { Button } from "../../../components/controls/Button.tsx";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { EmptyState } from "../../../components/labels/EmptyState.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { SortableRows } from "../../../components/rows/SortableRows.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useLogicalSize } from "../../../theme/root/LogicalScreen.ts";
import text from "../../../theme/text.module.css";
import type { MusicPlayerController } from "../MusicPlayerController.ts";
import { PlaylistRow } from "./PlaylistRow.tsx";
import styles from "./PlaylistSheet.module.css";
import { playbackModes } from "./playbackModes.ts";

interface PlaylistSheetProps {
  music: MusicPlayerController;
  onAdd: () => void;
  onClose: () => void;
}

/** The playlist of the active account, to be played, sorted and cleared. */
export function PlaylistSheet({ music, onAdd, onClose }: PlaylistSheetProps) {
  const { l10n, t } = useL10n();
  const tracks = useSelector(music, (player) => player.playlist);
  const mode = useSelector(music, (player) => player.mode);
  const height = useLogicalSize((size) => Math.round(0.58 * size.height));
  return (
    <div className={styles.sheet} style={{ height }}>
      <h2 className={text.title}>{t("musicPlayerQueueTitleWithCount", { value1: tracks.length })}</h2>
      <div className={styles.tools}>
        <Pressable className={styles.mode} onTap={() => music.cycleMode()}>
          <AppIcon icon={playbackModes[mode].icon} size={20} />
          {l10n(playbackModes[mode].label)}
        </Pressable>
        <IconButton icon="plus" label={l10n("musicPlayerAdd")} onTap={onAdd} />
        <IconButton
          icon="trash"
          label={l10n("musicPlayerClear")}
          disabled={tracks.length === 0}
          onTap={() => music.clearPlaylist()}
        />
      </div>
      {tracks.length === 0 ? (
        <div className={styles.list}>
          <EmptyState title="musicPlayerEmptyPlaylist" icon="musicNotes" compact />
        </div>
      ) : (
        <SortableRows
          className={styles.list}
          count={tracks.length}
          keyAt={(index) => `${tracks[index]!.chatId} ${tracks[index]!.id}`}
          onMove={(from, to) => music.reorderPlaylist(from, to)}
        >
          {(index, handle) => (
            <PlaylistRow
              track={tracks[index]!}
              music={music}
              handle={handle}
              onPlay={() => {
                onClose();
                music.play(tracks[index]!, { visibleQueue: tracks });
              }}
            />
          )}
        </SortableRows>
      )}
      <Button onTap={onClose}>{l10n("musicPlayerClose")}</Button>
    </div>
  );
}
