/*
 * Times how long ten large photos take to be made smaller, one after another, and the longest
 * block of the page meanwhile. All photos are drawn and stored first, so that neither falls into
 * the measured time.
 */
import { prepareLocalMedia } from "../../../src/chat/composer/attachments/prepare/prepareLocalMedia.ts";
import { platform } from "../../../src/platform/Platform.ts";
import { report } from "./report.ts";
import { watchBlocks } from "./watchBlocks.ts";

const count = 10;

export interface Photos {
  readonly count: number;
  readonly milliseconds: number;
  readonly longestBlock: number;
}

await report(async (): Promise<Photos> => {
  const paths: string[] = [];
  for (let index = 0; index < count; index++)
    paths.push(await platform().files.takeIn(await drawPhoto(index), `${index}.jpg`));
  const longestBlock = watchBlocks();
  const start = performance.now();
  for (const path of paths) {
    const { kind, width } = await prepareLocalMedia({ path, kind: "photo" }, "compressed", false);
    // Proves that the work was done: 4000 pixels of width must have become 1280.
    if (kind !== "photo" || width !== 1280) throw new Error("A photo wasn't made smaller");
  }
  return { count, milliseconds: performance.now() - start, longestBlock: longestBlock() };
});

/** 12 megapixels with as much in them as a camera sees. */
async function drawPhoto(seed: number): Promise<Blob> {
  const canvas = new OffscreenCanvas(4000, 3000);
  const context = canvas.getContext("2d")!;
  for (let spot = 0; spot < 20_000; spot++) {
    // Computed rather than random, so a seed draws the same picture in every run. Spot 1 of seed 0
    // gives 7919: hue 359, lightness 79%, at 1489 and 2623, 109 wide and 29 high.
    const at = spot * 7919 + seed * 104_729;
    context.fillStyle = `hsl(${at % 360} 60% ${20 + (at % 60)}%)`;
    context.fillRect((at * 31) % 4000, (at * 17) % 3000, 20 + (at % 90), 20 + (at % 70));
  }
  return canvas.convertToBlob({ type: "image/jpeg", quality: 0.9 });
}
