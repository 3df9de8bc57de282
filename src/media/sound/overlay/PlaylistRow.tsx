import type { ReactNode } from "react";
import { useSelector } from "../../../base/useSelector.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { durationText } from "../../../l10n/durationText.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { MusicPlayerController } from "../MusicPlayerController.ts";
import { MusicTrack } from "../MusicTrack.ts";
import { musicName } from "./musicName.ts";
import styles from "./PlaylistSheet.module.css";

interface PlaylistRowProps {
  track: MusicTrack;
  music: MusicPlayerController;
  /** By which the row is moved. */
  handle: ReactNode;
  onPlay: () => void;
}

export function PlaylistRow({ track, music, handle, onPlay }: PlaylistRowProps) {
  const { l10n } = useL10n();
  const isCurrent = useSelector(
    music,
    ({ current, isOfActiveAccount }) =>
      current !== null && isOfActiveAccount && MusicTrack.isSame(current, track),
  );
  const isPlaying = useSelector(music, (player) => player.isPlaying);
  const { performer, duration } = track.music;
  return (
    <div className={styles.row} data-current={isCurrent || undefined}>
      <Pressable className={styles.about} onTap={onPlay} aria-pressed={isCurrent}>
        <span className={styles.name} dir="auto">
          {musicName(track.music)}
        </span>
        <span className={styles.details}>
          {performer?.trim() && <bdi>{performer.trim()}</bdi>}
          {performer?.trim() && " · "}
          {durationText(duration)}
        </span>
      </Pressable>
      {isCurrent && <AppIcon icon={isPlaying ? "pauseSolid" : "playSolid"} size={16} />}
      {handle}
      <IconButton
        icon="close"
        size={18}
        label={l10n("musicPlayerRemoveFromPlaylist")}
        onTap={() => music.removeFromPlaylist(track)}
      />
    </div>
  );
}
