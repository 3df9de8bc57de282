import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { type AnimationPlan, animationJson, compressed } from "../../simulator/media/animations.ts";
import { Broadcast } from "../../src/base/Broadcast.ts";
import { type PictureFiles, PictureFilesContext } from "../../src/components/pictures/PictureFiles.ts";
import { AnimatedStickerView } from "../../src/stickers/vector/AnimatedStickerView.tsx";

interface Shown {
  /** Equal numbers are the same sticker; 0 is a broken one. */
  readonly sticker: number;
  readonly side: number;
  readonly frameRate?: number;
  readonly isTinted?: boolean;
}

const bodies = ["heart", "star", "flame", "ball"] as const;
const motions = ["hop", "sway", "beat", "spin"] as const;
const addresses = new Map<number, string>();

async function makeSticker(number: number): Promise<void> {
  if (addresses.has(number)) return;
  const plan: AnimationPlan = {
    body: bodies[number % 4]!,
    motion: motions[(number >> 2) % 4]!,
    paint: [(number * 37) % 256, (number * 91) % 256, 90],
    hasFace: number % 2 === 0,
  };
  const file = number === 0 ? "not compressed" : ((await compressed(animationJson(plan))) as BlobPart);
  addresses.set(number, URL.createObjectURL(new Blob([file])));
}

const files: PictureFiles = {
  cachedAddress: (fileId) => addresses.get(fileId - 1),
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
    flushSync(() =>
      root.render(
        <PictureFilesContext value={files}>
          <div id="cover" style={{ display: "flex", flexWrap: "wrap", height: 780, overflow: "auto" }}>
            {stickers.map(({ sticker, side, frameRate, isTinted }, index) => (
              <div key={index} style={{ width: side, height: side, color: "#f00" }}>
                <AnimatedStickerView
                  file={{ id: sticker + 1 }}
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
