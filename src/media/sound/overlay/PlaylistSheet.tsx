import { type CSSProperties, useRef, useState } from "react";
import { useSelector } from "../../../base/useSelector.ts";
import { Button } from "../../../components/controls/Button.tsx";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { EmptyState } from "../../../components/labels/EmptyState.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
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
  const list = useRef<HTMLUListElement>(null);
  /** A row that is being pulled, and the place that it would take. */
  const [pulled, setPulled] = useState<{ from: number; to: number } | null>(null);
  const move = (from: number, to: number) => {
    if (to >= 0 && to < tracks.length) music.reorderPlaylist(from, to);
  };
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
        <ul ref={list} className={styles.list}>
          {tracks.map((track, index) => (
            <PlaylistRow
              key={`${track.chatId} ${track.id}`}
              track={track}
              music={music}
              list={list}
              style={{ "--shift": pulled ? shiftOf(index, pulled) : 0 } as CSSProperties}
              isPulled={pulled?.from === index}
              onPull={(by) => {
                const to = Math.min(tracks.length - 1, Math.max(0, index + by));
                setPulled({ from: index, to });
              }}
              onDrop={() => {
                if (pulled) move(pulled.from, pulled.to);
                setPulled(null);
              }}
              onMove={(by) => move(index, index + by)}
              onPlay={() => {
                onClose();
                music.play(track, { visibleQueue: tracks });
              }}
            />
          ))}
        </ul>
      )}
      <Button onTap={onClose}>{l10n("musicPlayerClose")}</Button>
    </div>
  );
}

/** The rows between a pulled one's old and new place make room. */
function shiftOf(index: number, { from, to }: { from: number; to: number }): number {
  if (index > from && index <= to) return -1;
  return index < from && index >= to ? 1 : 0;
}
