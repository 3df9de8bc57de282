import type { Size } from "../../../../base/logicalPixels.ts";
import { withTimeout } from "../../../../base/timing.ts";
import { heicSize } from "../../../../media/images/heicSize.ts";
import type { ComposerLocalMediaKind } from "../../../model/records/MediaSendResult.ts";
import { PhotoWorker } from "../photos/PhotoWorker.ts";

/** Nobody waits longer before their message appears. */
const patienceMs = 700;
const smallSide = 160;

/** How large a picture or video is, as far as the browser can tell soon. */
export async function shownSize(address: string, kind: ComposerLocalMediaKind): Promise<Size | undefined> {
  if (kind === "document") return undefined;
  const size = kind === "video" ? sizeOfVideo(address) : sizeOfPicture(address);
  return withTimeout(size, patienceMs).catch(() => undefined);
}

async function sizeOfPicture(address: string): Promise<Size> {
  const picture = new Image();
  const isShown = await new Promise((resolve) => {
    picture.onload = () => resolve(true);
    picture.onerror = () => resolve(false);
    picture.src = address;
  });
  if (isShown) return { width: picture.naturalWidth, height: picture.naturalHeight };
  const size = await heicSize(await (await fetch(address)).blob());
  if (size) return size;
  const order = { source: address, longestSide: smallSide, quality: 0.5 };
  const { width, height } = await PhotoWorker.shared.draw(order);
  return { width, height };
}

function sizeOfVideo(address: string): Promise<Size> {
  const video = document.createElement("video");
  return new Promise<Size>((resolve, reject) => {
    video.onloadedmetadata = () => resolve({ width: video.videoWidth, height: video.videoHeight });
    video.onerror = reject;
    video.preload = "metadata";
    video.src = address;
  }).finally(() => video.removeAttribute("src"));
}
