import { type PointerEvent, useContext, useLayoutEffect, useRef } from "react";
import { type Point, pointInside, type Rect } from "../../base/logicalPixels.ts";
import { useSelector } from "../../base/useSelector.ts";
import { usePlayerDrag } from "../../media/usePlayerDrag.ts";
import type { VideoPlayer } from "../../media/video/player/VideoPlayer.ts";
import { VideoPlayerView } from "../../media/video/VideoPlayerView.tsx";
import { aspectOf } from "../../media/video/VideoSplitSession.ts";
import { useModels } from "../../models/useModels.ts";
import { LogicalScreenContext } from "../../theme/root/LogicalScreen.ts";
import styles from "./FloatingVideoWindow.module.css";
import {
  type Corner,
  cornerAt,
  corners,
  type FloatingSpace,
  firstFrame,
  fitFrame,
  keepInside,
  moveFrame,
  resizeFrame,
} from "./floatingFrame.ts";

/** How far an arrow key moves the window, or pulls its lower right corner. */
const step = 24;
/** What the music player takes of the pages. */
const musicBarHeight = 60;

/** The one small window in which a video plays on over all pages, whoever started it. */
export function FloatingVideoWindow() {
  const { video } = useModels();
  const player = useSelector(video, (playback) => playback.inWindow);
  return player && <Window player={player} />;
}

function Window({ player }: { player: VideoPlayer }) {
  const { music, video } = useModels();
  const hasMusicBar = useSelector(music, ({ current, collapsed }) => current !== null && !collapsed);
  const { session } = player;
  const screen = useContext(LogicalScreenContext)!;
  const element = useRef<HTMLDivElement>(null);
  const frame = useRef<Rect | null>(null);
  const aspect = aspectOf(session);

  // Written to the element itself: while the window moves, nothing is drawn anew.
  const put = (next: Rect) => {
    frame.current = next;
    const { style } = element.current!;
    style.width = `${next.width}px`;
    style.height = `${next.height}px`;
    style.transform = `translate(${next.x}px, ${next.y}px)`;
  };
  const space = (): FloatingSpace => {
    const style = getComputedStyle(element.current!);
    const inset = (side: string) => Number.parseFloat(style.getPropertyValue(`--safe-area-${side}`)) || 0;
    const bottom = inset("bottom") + (hasMusicBar ? musicBarHeight : 0);
    return { ...screen.size, top: inset("top"), bottom };
  };
  useLayoutEffect(() => {
    put(frame.current ? fitFrame(frame.current, aspect, space()) : firstFrame(aspect, space()));
  }, [session.video.id, aspect]);
  useLayoutEffect(() => {
    const stayInside = () => put(keepInside(frame.current!, space()));
    stayInside();
    const subscription = screen.addListener(stayInside);
    return () => subscription.dispose();
  }, [screen, hasMusicBar]);

  const move = (by: Point) => put(moveFrame(frame.current!, by, space()));
  const resize = (corner: Corner, by: Point) => put(resizeFrame(frame.current!, corner, by, space()));
  /** Where the pointer is, or has hold of the window. */
  const held = useRef<Corner>(undefined);
  const point = ({ clientX, clientY }: PointerEvent) => {
    held.current = cornerAt(pointInside(element.current!, clientX, clientY), frame.current!);
    element.current!.dataset.corner = held.current?.name ?? "";
  };
  const drag = usePlayerDrag({
    onDrag: (by) => (held.current ? resize(held.current, by) : move(by)),
  });
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the arrow keys do what fingers do by pulling
    <div
      ref={element}
      className={styles.window}
      {...drag}
      onPointerDown={(event) => {
        point(event);
        drag.onPointerDown(event);
      }}
      onPointerMove={(event) => event.buttons === 0 && point(event)}
      onKeyDown={(event) => {
        const by = arrows[event.key];
        // On their own they move the video.
        if (!by || !event.ctrlKey) return;
        event.preventDefault();
        if (event.shiftKey) resize(corners[3]!, by);
        else move(by);
      }}
    >
      {/* They stick out of the window, for fingers. */}
      {corners.map(({ name }) => (
        <div key={name} className={`${styles.grip} ${styles[name]}`} />
      ))}
      <div className={styles.player}>
        <VideoPlayerView
          key={session.video.id}
          player={player}
          playback={video}
          mode="pictureInPicture"
          onClose={() => video.close()}
        />
      </div>
    </div>
  );
}

const arrows: Readonly<Record<string, Point>> = {
  ArrowLeft: { x: -step, y: 0 },
  ArrowRight: { x: step, y: 0 },
  ArrowUp: { x: 0, y: -step },
  ArrowDown: { x: 0, y: step },
};
