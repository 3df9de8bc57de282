import { type CSSProperties, type PointerEvent, type RefObject, useRef } from "react";
import { scaleOf } from "../../../base/logicalPixels.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { longDurationText } from "../../../l10n/longDurationText.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { MusicPlayerController } from "../MusicPlayerController.ts";
import { MusicTrack } from "../MusicTrack.ts";
import { musicName } from "./musicName.ts";
import styles from "./PlaylistSheet.module.css";

interface PlaylistRowProps {
  track: MusicTrack;
  music: MusicPlayerController;
  list: RefObject<HTMLElement | null>;
  style: CSSProperties;
  isPulled: boolean;
  /** By so many places, downwards. */
  onPull: (by: number) => void;
  onDrop: () => void;
  /** The arrow keys on the handle. */
  onMove: (by: number) => void;
  onPlay: () => void;
}

export function PlaylistRow(props: PlaylistRowProps) {
  const { track, music, list, style, isPulled, onPull, onDrop, onMove, onPlay } = props;
  const { l10n } = useL10n();
  const isCurrent = useSelector(
    music,
    ({ current, isOfActiveAccount }) =>
      current !== null && isOfActiveAccount && MusicTrack.isSame(current, track),
  );
  const isPlaying = useSelector(music, (player) => player.isPlaying);
  const row = useRef<HTMLLIElement>(null);
  const start = useRef<number | null>(null);
  const { performer, duration } = track.music;

  /** Where the pointer is in the list, which may scroll meanwhile. */
  const heightOf = (event: PointerEvent) =>
    event.clientY / scaleOf(row.current!) + (list.current?.scrollTop ?? 0);
  const pull = (event: PointerEvent) => {
    if (start.current === null) return;
    const { style, offsetTop, offsetHeight, parentElement } = row.current!;
    const lowest = parentElement!.childElementCount * offsetHeight - offsetHeight;
    const top = Math.min(lowest, Math.max(0, offsetTop + heightOf(event) - start.current));
    style.setProperty("--way", `${top - offsetTop}px`);
    onPull(Math.round((top - offsetTop) / offsetHeight));
  };
  const drop = () => {
    if (start.current === null) return;
    start.current = null;
    row.current!.style.removeProperty("--way");
    onDrop();
  };
  return (
    <li
      ref={row}
      className={styles.row}
      style={style}
      data-pulled={isPulled || undefined}
      data-current={isCurrent || undefined}
    >
      <Pressable className={styles.about} onTap={onPlay} aria-current={isCurrent || undefined}>
        <span className={styles.name} dir="auto">
          {musicName(track.music)}
        </span>
        <span className={styles.details}>
          {performer?.trim() && <bdi>{performer.trim()}</bdi>}
          {performer?.trim() && " · "}
          {longDurationText(duration)}
        </span>
      </Pressable>
      {isCurrent && <AppIcon icon={isPlaying ? "pauseSolid" : "playSolid"} size={16} />}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the button within takes the focus */}
      <span
        className={styles.handle}
        onPointerDown={(event) => {
          if (event.button !== 0) return;
          start.current = heightOf(event);
          event.currentTarget.setPointerCapture(event.pointerId);
        }}
        onPointerMove={pull}
        onPointerUp={drop}
        onPointerCancel={drop}
        onKeyDown={(event) => {
          if (event.key !== "ArrowUp" && event.key !== "ArrowDown") return;
          event.preventDefault();
          onMove(event.key === "ArrowUp" ? -1 : 1);
          // The row may have lost it on its way.
          const handle = event.target as HTMLElement;
          requestAnimationFrame(() => handle.focus());
        }}
      >
        <IconButton icon="dragHandle" label={l10n("musicPlayerMove")} />
      </span>
      <IconButton
        icon="close"
        size={18}
        label={l10n("musicPlayerRemoveFromPlaylist")}
        onTap={() => music.removeFromPlaylist(track)}
      />
    </li>
  );
}
