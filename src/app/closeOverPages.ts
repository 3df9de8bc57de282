import { appOverlay } from "../components/overlay/Overlay.ts";
import type { VideoPlayback } from "../media/video/VideoPlayback.tsx";
import type { AppModels } from "../models/AppModels.ts";
import { appNavigator } from "../navigation/Navigator.ts";

/**
 * The PIN opens the program as it was left, with its video paused. Whoever opens it in another way, with the decoy PIN
 * or by giving up the accounts, must not find the picture or the video that lay over the pages, nor the music.
 */
export function closeForStrangers({
  appLock: lock,
  video,
  music,
}: Pick<AppModels, "appLock" | "video" | "music">): void {
  let wasLocked = lock.locked;
  lock.addListener(() => {
    const isStranger = wasLocked && !lock.locked && (lock.decoyMode || !lock.enabled);
    wasLocked = lock.locked;
    if (isStranger) {
      closeOverPages(video);
      music.closeWidget();
    } else if (lock.locked) video.suspend();
    else video.bringBack();
  });
}

/** What lies over the pages shows things of one account, which another one and the login screen don't have. */
export function closeWithAccount(
  models: Pick<AppModels, "auth" | "drawer" | "openAccounts" | "video">,
): void {
  const { auth, drawer, openAccounts, video } = models;
  const close = () => {
    drawer.close();
    closeOverPages(video);
  };
  openAccounts.addListener(close);
  let wasReady = false;
  auth.addListener(() => {
    const isReady = auth.step.kind === "ready";
    if (wasReady && !isReady) close();
    wasReady = isReady;
  });
}

function closeOverPages(video: VideoPlayback): void {
  closeLayers();
  video.close();
}

/** All that hides the tabs. What was being written there waits for the user. */
export function closeLayers(): void {
  for (const modal of appOverlay.modals) {
    modal.dismiss();
    // At once: while it fades it would still be seen.
    if (modal.isClosing) appOverlay.removeModal(modal);
  }
  appNavigator.restart();
}
