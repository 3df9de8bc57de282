import { fileFormat } from "../../../../media/files/fileFormat.ts";
import { decodePicture } from "../../../../media/images/decodePicture.ts";
import { isAsShown } from "./isAsShown.ts";
import type { PhotoAnswer, PhotoOrder, PhotoResult } from "./PhotoOrder.ts";
import { photoSize } from "./photoSize.ts";

const mostBytes = 10 * 1024 * 1024;

addEventListener("message", ({ data }: MessageEvent<PhotoOrder>) => {
  answer(data).then((answer) => postMessage(answer));
});

async function answer(order: PhotoOrder): Promise<PhotoAnswer> {
  let isHere = false;
  try {
    const file = await read(order.source);
    isHere = true;
    return await draw(file, order);
  } catch (error) {
    return { error: String(error), isHere };
  }
}

async function draw(file: Blob, order: PhotoOrder): Promise<PhotoResult> {
  const isPng = (await fileFormat(file))?.ending === "png";
  const mayStay = order.keepsOriginal && file.size <= mostBytes && (await isAsShown(file));
  // One that broke off would be refused.
  const good = mayStay ? await createImageBitmap(file).catch(() => undefined) : undefined;
  const picture = good ?? (await decodePicture(file));
  const whole = { width: picture.width, height: picture.height };
  const { width, height } = order.isFile ? whole : photoSize(whole, order.longestSide);
  const mayLeave = good && width === whole.width && !(isPng && isTransparent(good));
  if (mayLeave && !(await hasOwnColors(file, good))) {
    picture.close();
    return { width, height, whole };
  }
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext("2d", { alpha: false })!;
  // Behind what is transparent, which would turn black.
  context.fillStyle = "#fff";
  context.fillRect(0, 0, width, height);
  context.imageSmoothingQuality = "high";
  context.drawImage(picture, 0, 0, width, height);
  picture.close();
  const type = order.isFile && isPng ? "image/png" : "image/jpeg";
  return { drawn: await canvas.convertToBlob({ type, quality: order.quality }), width, height, whole };
}

/** Telegram shows no such photos: what lies behind is drawn here. */
function isTransparent(picture: ImageBitmap): boolean {
  const { width, height } = picture;
  const context = new OffscreenCanvas(width, height).getContext("2d", { willReadFrequently: true })!;
  context.drawImage(picture, 0, 0);
  const { data } = context.getImageData(0, 0, width, height);
  for (let at = 3; at < data.length; at += 4) if (data[at] !== 255) return true;
  return false;
}

const sampleSide = 64;
/** Of 255. Some programs write down a brightness that is hardly another one. */
const leastDifference = 16;

/** Cameras and screens have colours of their own. Telegram forgets what the numbers stood for, and they would look pale. */
async function hasOwnColors(file: Blob, picture: ImageBitmap): Promise<boolean> {
  const size = { resizeWidth: sampleSide, resizeHeight: sampleSide } as const;
  const seen = await createImageBitmap(picture, size);
  const written = await createImageBitmap(file, { ...size, colorSpaceConversion: "none" });
  const [ours, theirs] = [seen, written].map((sample) => {
    const context = new OffscreenCanvas(sampleSide, sampleSide).getContext("2d", {
      willReadFrequently: true,
    })!;
    context.drawImage(sample, 0, 0);
    sample.close();
    return context.getImageData(0, 0, sampleSide, sampleSide).data;
  });
  return ours!.some((part, at) => Math.abs(part - theirs![at]!) > leastDifference);
}

async function read(source: string | Blob): Promise<Blob> {
  if (typeof source !== "string") return source;
  const answer = await fetch(source);
  if (!answer.ok) throw new Error(`There is no picture at ${source}`);
  return answer.blob();
}
