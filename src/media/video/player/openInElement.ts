import type { VideoFailure } from "./VideoSource.ts";

const patienceMs = 45_000;

/**
 * Opens an address in a player, and says why there is no picture: for some formats the browser plays the sound alone,
 * and reports no error.
 */
export function openInElement(element: HTMLVideoElement, address: string): Promise<VideoFailure | null> {
  return new Promise((resolve) => {
    const end = (failure: VideoFailure | null) => {
      clearTimeout(timer);
      element.removeEventListener("loadedmetadata", onOpen);
      element.removeEventListener("error", onFail);
      resolve(failure);
    };
    const onOpen = () => end(element.videoWidth > 0 ? null : "videoPlayerCannotPlay");
    const onFail = () => end("videoPlayerCannotPlay");
    const timer = setTimeout(() => end("videoPlayerLoadFailed"), patienceMs);
    element.src = address;
    element.addEventListener("loadedmetadata", onOpen);
    element.addEventListener("error", onFail);
    element.load();
  });
}
