import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { showModal } from "../components/overlay/Modal.ts";
import { appOverlay } from "../components/overlay/Overlay.ts";
import { VideoPlayback } from "../media/video/VideoPlayback.tsx";
import { SnapshotPreferences } from "../platform/Preferences.ts";
import { AppLockController } from "../settings/protection/AppLockController.ts";
import { closeForStrangers } from "./closeForStrangers.ts";

beforeEach(() => vi.stubGlobal("document", { activeElement: null }));
afterEach(() => vi.unstubAllGlobals());

it.each([
  ["the PIN", (lock: AppLockController) => lock.verifyPin("1234"), true],
  ["the decoy PIN", (lock: AppLockController) => lock.verifyPin("5678"), false],
  ["a reset", (lock: AppLockController) => lock.disable(), false],
])(
  "what lay over the pages when the program was locked is left or gone after %s",
  async (_, open, isThere) => {
    const lock = new AppLockController(new SnapshotPreferences());
    const video = new VideoPlayback();
    closeForStrangers(lock, video);
    await lock.setPin("1234");
    await lock.setDecoyPin("5678");
    void showModal("route", () => "a picture");
    video.split.play({ chatId: 1, messageId: 2, video: { id: 3 } });
    lock.lock();
    await open(lock);
    expect([appOverlay.modals.length > 0, video.split.session !== null]).toEqual([isThere, isThere]);
    for (const modal of appOverlay.modals) appOverlay.removeModal(modal);
  },
);
