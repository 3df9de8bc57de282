import type { Size } from "../../../../base/logicalPixels.ts";
import { withTimeout } from "../../../../base/timing.ts";

/** Nobody waits longer for what only makes a video look better. */
const patienceMs = 10_000;
const thumbnailSide = 320;

interface VideoFacts {
  readonly width?: number;
  readonly height?: number;
  /** In whole seconds. */
  readonly duration: number;
  readonly picture?: { readonly jpeg: Blob; readonly size: Size };
}

class NoPictures extends Error {}

/** What can be told of a video; there is no picture of one that the browser can't show. */
export async function readVideo(address: string): Promise<VideoFacts> {
  const shown = await readShown(address).catch(() => undefined);
  if (shown?.width) return shown;
  const { readVideoTrack } = await import("./readVideoTrack.ts");
  return readVideoTrack(address);
}

/** Fails for one that the browser can't play. */
async function readShown(address: string): Promise<VideoFacts> {
  const video = document.createElement("video");
  video.muted = true;
  video.preload = "auto";
  try {
    video.src = address;
    await next(video, "loadeddata");
    if (!Number.isFinite(video.duration)) await findEnd(video);
    const duration = Math.max(1, Math.round(video.duration));
    // Its picture can be of a kind that the browser doesn't know, although it plays the sound.
    if (video.videoWidth === 0) return { duration };
    const picture = await drawPicture(video).catch((error) => {
      if (error instanceof NoPictures) throw error;
      return undefined;
    });
    return { width: video.videoWidth, height: video.videoHeight, duration, picture };
  } finally {
    video.removeAttribute("src");
    video.load();
  }
}

/** Recorded videos don't say how long they are. */
async function findEnd(video: HTMLVideoElement): Promise<void> {
  video.currentTime = Number.MAX_SAFE_INTEGER;
  await next(video, "seeked");
}

async function drawPicture(video: HTMLVideoElement): Promise<VideoFacts["picture"]> {
  // Many begin in the dark.
  video.currentTime = Math.min(1, video.duration / 2);
  await next(video, "seeked");
  const scale = Math.min(1, thumbnailSide / Math.max(video.videoWidth, video.videoHeight));
  const width = Math.max(1, Math.round(video.videoWidth * scale));
  const height = Math.max(1, Math.round(video.videoHeight * scale));
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext("2d")!;
  context.drawImage(video, 0, 0, width, height);
  // The file broke off before its first picture, of which it tells all the same.
  if (context.getImageData(0, 0, width, height).data.every((part) => part === 0)) throw new NoPictures();
  const jpeg = await canvas.convertToBlob({ type: "image/jpeg", quality: 0.8 });
  return { jpeg, size: { width, height } };
}

function next(video: HTMLVideoElement, event: "loadeddata" | "seeked"): Promise<void> {
  const come = new Promise<void>((resolve, reject) => {
    video.addEventListener(event, () => resolve(), { once: true });
    video.addEventListener("error", () => reject(new Error(video.error?.message)), { once: true });
  });
  return withTimeout(come, patienceMs);
}
