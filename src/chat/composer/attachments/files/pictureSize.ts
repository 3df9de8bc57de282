import type { Size } from "../../../../base/logicalPixels.ts";
import { heicFacts } from "../../../../media/images/heicFacts.ts";
import { PhotoWorker } from "../photos/PhotoWorker.ts";

const smallSide = 160;

/** How large a photo is. Fails for one that nobody here can read. */
export async function photoSizeAt(address: string): Promise<Size> {
  const picture = new Image();
  const isShown = await new Promise((resolve) => {
    picture.onload = () => resolve(true);
    picture.onerror = () => resolve(false);
    picture.src = address;
  });
  if (isShown) return { width: picture.naturalWidth, height: picture.naturalHeight };
  const facts = await heicFacts(await (await fetch(address)).blob());
  if (facts) return facts.size;
  const order = { source: address, longestSide: smallSide, quality: 0.5 };
  const { width, height } = await PhotoWorker.shared.draw(order);
  return { width, height };
}

/** How large a video's pictures are. Fails when it has none. */
export async function videoSizeAt(address: string): Promise<Size> {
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
