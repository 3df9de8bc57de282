/*
 * Supplies pictures without a server: landscapes drawn on a canvas and handed out as data
 * addresses. samplePhoto makes the reference with its tiny preview, and samplePictures answers for
 * the same id with the large picture, a wait or a failure. Addresses are kept by id, so a large
 * picture is drawn and encoded once.
 */
import { Broadcast } from "../../base/Broadcast.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import { TdFileProgress } from "../../tdlib/files/TdFileProgress.ts";
import type { PictureFiles } from "../pictures/PictureFiles.ts";

/** Draws a small landscape; the same number always gives the same one. */
function drawLandscape(seed: number, width: number, height: number): HTMLCanvasElement {
  const canvas = document.createElement("canvas");
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext("2d")!;
  // Neighbouring seeds land 67 degrees apart. Seed 1001 gives 67067 % 360 = 107, and the lower sky
  // then has 152.
  const hue = (seed * 67) % 360;
  const sky = context.createLinearGradient(0, 0, 0, height);
  sky.addColorStop(0, `hsl(${hue} 70% 58%)`);
  sky.addColorStop(0.7, `hsl(${(hue + 45) % 360} 80% 80%)`);
  context.fillStyle = sky;
  context.fillRect(0, 0, width, height);
  context.fillStyle = "#fffbe8";
  context.beginPath();
  // The end angle 7 is just over two pi, so the circle closes. The centre moves between 0.3 and
  // 0.7 of the width: seed 1001 gives 0.4, which is 384 of 960.
  context.arc(width * (0.3 + 0.1 * (seed % 5)), height * 0.38, height * 0.11, 0, 7);
  context.fill();
  // From the farthest ridge to the nearest, since each one paints over the last: they get lower
  // and darker, with lightness 46, 34 and 22.
  for (let ridge = 0; ridge < 3; ridge++) {
    context.fillStyle = `hsl(${(hue + 160) % 360} 32% ${46 - ridge * 12}%)`;
    context.beginPath();
    context.moveTo(0, height);
    for (let x = 0; x <= width; x += width / 60) {
      const wave = Math.sin((x / width) * (5 + ridge) + seed + ridge * 2) * 0.07;
      context.lineTo(x, height * (0.6 + ridge * 0.13 + wave));
    }
    context.lineTo(width, height);
    context.fill();
  }
  return canvas;
}

const addresses = new Map<number, string>();
const emptyProgress = new Broadcast<TdFileProgress>();

function addressOf(fileId: number): string {
  const size = fileId >= 1000 ? [960, 720] : [160, 160];
  const address =
    addresses.get(fileId) ?? drawLandscape(fileId, size[0]!, size[1]!).toDataURL("image/jpeg", 0.8);
  addresses.set(fileId, address);
  return address;
}

/** Files from 1 on are square photos, from 1000 on wide ones; 9000 never finishes, 9999 can't be had. */
export const samplePictures: PictureFiles = {
  cachedAddress: (fileId) => (fileId < 9000 ? addressOf(fileId) : undefined),
  // Only 9999 settles, with undefined. Any other id stays pending for good, which is harmless
  // below 9000, where cachedAddress already has the picture.
  address: (fileId) => (fileId === 9999 ? Promise.resolve(undefined) : new Promise(() => {})),
  progress: (fileId) =>
    fileId === 9000 || fileId === 9001
      ? {
          listen(listener) {
            const done = fileId === 9000 ? 640 : 0;
            // Put off to a microtask, so that the listener hears nothing before listen has
            // returned. It is called once, with 640 for file 9000 and 0 for 9001.
            queueMicrotask(() => listener(new TdFileProgress(done, done, 1000, true, false)));
            return { dispose() {} };
          },
        }
      : emptyProgress,
};

/** A reference with the tiny picture that comes inside a message. */
export function samplePhoto(fileId: number): TdFileRef {
  // The reference holds bare base64, so everything up to and including the comma of the data
  // address is cut off.
  const tiny = drawLandscape(fileId, 40, 30).toDataURL("image/jpeg", 0.5);
  return { id: fileId, miniThumb: tiny.slice(tiny.indexOf(",") + 1) };
}
