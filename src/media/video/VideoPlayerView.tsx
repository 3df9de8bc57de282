import { type CSSProperties, type KeyboardEvent, useLayoutEffect, useRef } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { dotted } from "../../l10n/dotted.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useLogicalSize } from "../../theme/root/LogicalScreen.ts";
import text from "../../theme/text.module.css";
import { downloadText, pictureText } from "./controls/playerTexts.ts";
import { useControls } from "./controls/useControls.ts";
import { VideoControls } from "./controls/VideoControls.tsx";
import { WindowControls } from "./controls/WindowControls.tsx";
import { LoadingPicture } from "./LoadingPicture.tsx";
import { LoadingRing } from "./LoadingRing.tsx";
import type { VideoPlayer } from "./player/VideoPlayer.ts";
import { pressPlayerKey } from "./pressPlayerKey.ts";
import type { VideoPlayback } from "./VideoPlayback.tsx";
import styles from "./VideoPlayerView.module.css";
import type { VideoDisplayMode } from "./VideoSplitSession.ts";

interface VideoPlayerViewProps {
  player: VideoPlayer;
  playback: VideoPlayback;
  /** Where this view stands. */
  mode: VideoDisplayMode;
  onClose: () => void;
}

/** Shows the video that plays, with its controls. The video itself moves here from the view that had it before. */
export function VideoPlayerView({ player, playback, mode, onClose }: VideoPlayerViewProps) {
  const { l10n } = useL10n();
  const view = useRef<HTMLElement>(null);
  const picture = useRef<HTMLDivElement>(null);
  const controls = useControls(player, view);
  const isReady = useSelector(player, (model) => model.isReady);
  const isStalled = useSelector(player, (model) => model.isStalled);
  const hasFailed = useSelector(player, (model) => model.failure !== null);
  const aspect = useSelector(player, aspectOfPicture);
  const isPhone = useLogicalSize(({ width, height }) => Math.min(width, height) < 600);
  const isWindow = mode === "pictureInPicture";
  const isShown = !isReady || controls.isVisible;

  useLayoutEffect(() => {
    const shown = player.picture.showIn(picture.current!);
    return () => shown.dispose();
  }, [player]);
  // Whoever opens a video or moves it goes on with its keys.
  useLayoutEffect(() => {
    const element = view.current!;
    element.focus({ preventScroll: true });
    return () => {
      if (element.contains(document.activeElement)) playback.giveBackFocus();
    };
  }, [playback]);

  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key === "Tab") controls.reveal();
    if (!pressPlayerKey(event, { player, playback, mode, controls, onClose })) return;
    event.preventDefault();
    event.stopPropagation();
  };
  const shared = { player, playback, mode, controls };
  return (
    <section
      ref={view}
      className={classNames(styles.player, styles[mode])}
      data-theme="dark"
      aria-label={l10n("sharedMediaVideos")}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the way to controls that have hidden
      tabIndex={0}
      onKeyDown={onKeyDown}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the Tab key brings the controls too */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: see above */}
      <div
        className={styles.area}
        onClick={() => isReady && controls.toggle()}
        onDoubleClick={() => {
          if (isReady) playback.show(mode === "fullscreen" ? "pictureInPicture" : "fullscreen");
        }}
      >
        <div className={styles.frame} style={{ "--aspect": aspect } as CSSProperties}>
          <div ref={picture} className={styles.picture} hidden={!isReady} />
          {!isReady && <LoadingPicture player={player} />}
          {isStalled && (
            <div className={styles.stalled}>
              <LoadingRing />
            </div>
          )}
        </div>
      </div>
      {isShown && (
        // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the keyboard where it is
        <div className={styles.controls} onMouseDown={keepFocus} onPointerDown={keepSliders}>
          {!hasFailed &&
            (isWindow ? (
              <WindowControls {...shared} />
            ) : (
              <VideoControls {...shared} isCompact={isPhone || mode === "split"} />
            ))}
          <div className={styles.top}>
            {isWindow && <Status player={player} />}
            <IconButton icon="close" label={l10n("commonClose")} onTap={onClose} />
          </div>
        </div>
      )}
    </section>
  );
}

function Status({ player }: { player: VideoPlayer }) {
  const status = useSelector(player, (model) => dotted(pictureText(model), downloadText(model)));
  return <span className={classNames(styles.status, text.tiny, text.oneLine)}>{status}</span>;
}

/** As the message declares it, since the picture itself comes later. */
function aspectOfPicture({ session, size }: VideoPlayer): number {
  const { width = 0, height = 0 } = session;
  if (width > 0 && height > 0) return width / height;
  return size.height > 0 ? size.width / size.height : 16 / 9;
}

/** A button that was clicked would take the space bar away from the video. */
function keepFocus(event: { target: EventTarget; preventDefault: () => void }): void {
  if (!(event.target instanceof HTMLInputElement)) event.preventDefault();
}

/** The floating window moves with the pointer, but not when that pulls a slider. */
function keepSliders(event: { target: EventTarget; stopPropagation: () => void }): void {
  if (event.target instanceof HTMLInputElement) event.stopPropagation();
}
