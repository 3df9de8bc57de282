/*
 * Puts animated stickers on a page and lets a test drive them through `window.handles`. `show`
 * first makes a blob address for each sticker number and then renders; the views find their file
 * through the context, which answers from the same map. `putImageData` is wrapped before anything
 * is rendered, so `measure` can report paints as the difference between two readings of one
 * counter. What the views report as ready collects in an array that the test reads.
 */
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { type AnimationPlan, animationJson, compressed } from "../../simulator/media/animations.ts";
import { Broadcast } from "../../src/base/Broadcast.ts";
import { type PictureFiles, PictureFilesContext } from "../../src/components/pictures/PictureFiles.ts";
import { AnimatedStickerView } from "../../src/stickers/vector/AnimatedStickerView.tsx";

interface Shown {
  /** Equal numbers are the same sticker; 0 and less are those of `bad`. */
  readonly sticker: number;
  readonly side: number;
  readonly frameRate?: number;
  readonly isTinted?: boolean;
}

const bodies = ["heart", "star", "flame", "ball"] as const;
const motions = ["hop", "sway", "beat", "spin"] as const;
const addresses = new Map<number, string>();

/** Layers that stand for ten others each, which do so too: more than can ever be drawn; or that hold themselves. */
function nested(depth: number, isEndless: boolean, start = 0): string {
  const layer = { ty: 0, ip: start, op: 60, st: 0, sr: 1, w: 512, h: 512, ks: {} };
  // With a depth of 12, asset 0 refers ten times to asset 1 and so on, up to asset 11, whose
  // layers name an asset 12 that isn't there. 120 written layers so stand for 10 ** 12 innermost
  // ones. When endless, an asset refers to itself instead.
  const assets = Array.from({ length: depth }, (_, index) => ({
    id: `${index}`,
    layers: Array.from({ length: 10 }, () => ({ ...layer, refId: `${isEndless ? index : index + 1}` })),
  }));
  const layers = [{ ...layer, refId: "0" }];
  return JSON.stringify({ v: "5.5.2", fr: 60, ip: 0, op: 60, w: 512, h: 512, assets, layers });
}

/**
 * Found by the negated number: 0 is the first, -3 the last. The third starts its layers at frame
 * 30 of 60, so the early frames have nothing of them to draw.
 */
const bad = [
  () => "not compressed",
  () => compressed(nested(12, false)),
  () => compressed(nested(12, false, 30)),
  () => compressed(nested(1, true)),
];

async function makeSticker(number: number): Promise<void> {
  if (addresses.has(number)) return;
  // For 5: body 5 % 4 = 1, "star"; motion (5 >> 2) % 4 = 1, "sway"; paint 185, 455 % 256 = 199 and
  // 90; no face, as 5 is odd.
  const plan: AnimationPlan = {
    body: bodies[Math.abs(number) % 4]!,
    motion: motions[Math.abs(number >> 2) % 4]!,
    paint: [(number * 37) % 256, (number * 91) % 256, 90],
    hasFace: number % 2 === 0,
  };
  const file = await (number > 0 ? compressed(animationJson(plan)) : bad[-number]!());
  addresses.set(number, URL.createObjectURL(new Blob([file as BlobPart])));
}

const files: PictureFiles = {
  // Undoes the 10 that `show` adds to the sticker number, which keeps file ids above zero for the
  // bad ones too: -3 becomes 7.
  cachedAddress: (fileId) => addresses.get(fileId - 10),
  address: () => new Promise(() => {}),
  progress: () => new Broadcast(),
};

const root = createRoot(document.getElementById("root")!);
const events: string[] = [];
let paints = 0;
const { putImageData } = CanvasRenderingContext2D.prototype;
CanvasRenderingContext2D.prototype.putImageData = function (
  this: CanvasRenderingContext2D,
  ...args: unknown[]
) {
  paints += 1;
  Reflect.apply(putImageData, this, args);
};

const handles = {
  events,
  async show(stickers: readonly Shown[]): Promise<void> {
    for (const { sticker } of stickers) await makeSticker(sticker);
    // Rendered before `show` resolves, so a test can look at the page at once. Keys are positions,
    // so another list reuses the views that stand at the same places.
    flushSync(() =>
      root.render(
        <PictureFilesContext value={files}>
          <div id="cover" style={{ display: "flex", flexWrap: "wrap", height: 780, overflow: "auto" }}>
            {stickers.map(({ sticker, side, frameRate, isTinted }, index) => (
              <div key={index} style={{ width: side, height: side, color: "#f00" }}>
                <AnimatedStickerView
                  file={{ id: sticker + 10 }}
                  frameRate={frameRate}
                  isTinted={isTinted}
                  onReady={() => events.push(`ready ${sticker}`)}
                />
              </div>
            ))}
          </div>
        </PictureFilesContext>,
      ),
    );
  },

  /** Pictures painted, times between frames and long tasks of the page, over some time. */
  async measure(milliseconds: number): Promise<{ paints: number; frames: number[]; tasks: number[] }> {
    const tasks: number[] = [];
    const observer = new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) tasks.push(duration);
    });
    observer.observe({ type: "longtask" });
    const frames: number[] = [];
    const start = await nextFrame();
    const paintsBefore = paints;
    // Starts at a frame and ends with the first one at or after the limit, so the times in
    // `frames` add up to at least `milliseconds`.
    for (let last = start; last - start < milliseconds; ) {
      const now = await nextFrame();
      frames.push(now - last);
      last = now;
    }
    observer.disconnect();
    return { paints: paints - paintsBefore, frames, tasks };
  },
};
export type Handles = typeof handles;
Object.assign(window, { handles });

function nextFrame(): Promise<number> {
  return new Promise((resolve) => requestAnimationFrame(resolve));
}
