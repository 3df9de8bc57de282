import type { Size } from "../../../../base/logicalPixels.ts";
import { heicSize } from "../../../../media/images/heicSize.ts";
import type { ComposerLocalMediaKind } from "../../../model/records/MediaSendResult.ts";
import { PhotoWorker } from "../photos/PhotoWorker.ts";

const smallSide = 160;

/** How large a picture or video is, as far as the browser can tell. */
export async function shownSize(address: string, kind: ComposerLocalMediaKind): Promise<Size | undefined> {
  if (kind === "document") return undefined;
  return kind === "video" ? sizeOfVideo(address) : sizeOfPicture(address);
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

async function sizeOfVideo(address: string): Promise<Size> {
  const video = document.createElement("video");
  await new Promise((resolve) => {
    video.onloadedmetadata = resolve;
    video.onerror = resolve;
    video.preload = "metadata";
    video.src = address;
  });
  const { videoWidth: width, videoHeight: height } = video;
  video.removeAttribute("src");
  if (width > 0) return { width, height };
  // The browser may play its sound, and doesn't know its pictures.
  const { readVideoTrack } = await import("../prepare/readVideoTrack.ts");
  return readVideoTrack(address);
}
