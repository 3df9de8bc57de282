import { type PointerEvent, useContext, useLayoutEffect, useRef } from "react";
import { type Point, type Rect, scaleOf } from "../../base/logicalPixels.ts";
import { useSelector } from "../../base/useSelector.ts";
import type { VideoPlayer } from "../../media/video/player/VideoPlayer.ts";
import { VideoPlayerView } from "../../media/video/VideoPlayerView.tsx";
import { aspectOf } from "../../media/video/VideoSplitSession.ts";
import { useModels } from "../../models/useModels.ts";
import { LogicalScreenContext } from "../../theme/root/LogicalScreen.ts";
import styles from "./FloatingVideoWindow.module.css";
import {
  type Corner,
  type FloatingSpace,
  firstFrame,
  fitFrame,
  keepInside,
  moveFrame,
  resizeFrame,
} from "./floatingFrame.ts";

const corners: readonly (Corner & { name: string })[] = [
  { name: "topLeft", horizontalSign: -1, verticalSign: -1 },
  { name: "topRight", horizontalSign: 1, verticalSign: -1 },
  { name: "bottomLeft", horizontalSign: -1, verticalSign: 1 },
  { name: "bottomRight", horizontalSign: 1, verticalSign: 1 },
];
/** How far an arrow key moves the window, or pulls its lower right corner. */
const step = 24;
/** What the music player takes of the pages. */
const musicBarHeight = 60;
/** A pointer that moved less than this tapped. */
const slack = 4;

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
  const resize = (corner: Corner) => (by: Point) => put(resizeFrame(frame.current!, corner, by, space()));
  const panning = useDrag(move);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the arrow keys do what fingers do by pulling
    <div
      ref={element}
      className={styles.window}
      onKeyDown={(event) => {
        const by = arrows[event.key];
        // On their own they move the video.
        if (!by || !event.ctrlKey) return;
        event.preventDefault();
        if (event.shiftKey) resize(corners[3]!)(by);
        else move(by);
      }}
    >
      <div className={styles.player} {...panning}>
        <VideoPlayerView
          key={session.video.id}
          player={player}
          playback={video}
          mode="pictureInPicture"
          onClose={() => video.close()}
        />
      </div>
      {corners.map((corner) => (
        <Grip key={corner.name} name={corner.name} onPull={resize(corner)} />
      ))}
    </div>
  );
}

const arrows: Readonly<Record<string, Point>> = {
  ArrowLeft: { x: -step, y: 0 },
  ArrowRight: { x: step, y: 0 },
  ArrowUp: { x: 0, y: -step },
  ArrowDown: { x: 0, y: step },
};

function Grip({ name, onPull }: { name: string; onPull: (by: Point) => void }) {
  return <div className={`${styles.grip} ${styles[name]}`} {...useDrag(onPull)} />;
}

/** Event handlers that report a pointer's way in layout pixels, and let taps through. */
function useDrag(onDrag: (by: Point) => void) {
  const last = useRef<Point | null>(null);
  const isDrag = useRef(false);
  const end = () => {
    last.current = null;
  };
  return {
    onPointerDown(event: PointerEvent<HTMLElement>) {
      isDrag.current = false;
      if (event.button !== 0) return;
      last.current = { x: event.clientX, y: event.clientY };
      // A quick hand has left a corner before it moves there. What lies in the video needs its taps.
      if (event.target === event.currentTarget) event.currentTarget.setPointerCapture(event.pointerId);
    },
    onPointerMove(event: PointerEvent<HTMLElement>) {
      // A mouse that left before it pulled may have let go elsewhere.
      if (event.buttons === 0) end();
      const from = last.current;
      if (!from) return;
      const way = { x: event.clientX - from.x, y: event.clientY - from.y };
      if (!isDrag.current) {
        if (Math.hypot(way.x, way.y) < slack) return;
        isDrag.current = true;
        event.currentTarget.setPointerCapture(event.pointerId);
      }
      last.current = { x: event.clientX, y: event.clientY };
      const scale = scaleOf(event.currentTarget);
      onDrag({ x: way.x / scale, y: way.y / scale });
    },
    onPointerUp: end,
    onPointerCancel: end,
    onClickCapture(event: { stopPropagation: () => void }) {
      if (isDrag.current) event.stopPropagation();
      isDrag.current = false;
    },
  };
}
