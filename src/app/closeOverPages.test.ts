import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { DrawerController } from "../components/DrawerController.ts";
import { showModal } from "../components/overlay/Modal.ts";
import { appOverlay } from "../components/overlay/Overlay.ts";
import type { VideoPlayer } from "../media/video/player/VideoPlayer.ts";
import { VideoPlayback } from "../media/video/VideoPlayback.tsx";
import type { VideoSplitSession } from "../media/video/VideoSplitSession.ts";
import type { AppModels } from "../models/AppModels.ts";
import { appNavigator } from "../navigation/Navigator.ts";
import { SnapshotPreferences } from "../platform/Preferences.ts";
import { AppLockController } from "../settings/protection/AppLockController.ts";
import { closeForStrangers, closeWithAccount } from "./closeOverPages.ts";

beforeEach(() => vi.stubGlobal("document", { activeElement: null, hasFocus: () => true }));
afterEach(() => vi.unstubAllGlobals());

/** A video in the pane, whose player tells what is done with it. */
function playInPane(done: string[] = []): VideoPlayback {
  const say = (what: string) => () => void done.push(what);
  const calls = { suspend: say("suspend"), bringBack: say("bringBack"), dispose: say("end") };
  const open = (session: VideoSplitSession) => ({ session, ...calls }) as unknown as VideoPlayer;
  const video = new VideoPlayback({ open, forward: () => {} });
  video.play({ chatId: 1, messageId: 2, video: { id: 3 } });
  video.show("split");
  return video;
}

it.each([
  ["the PIN", (lock: AppLockController) => lock.verifyPin("1234"), true],
  ["the decoy PIN", (lock: AppLockController) => lock.verifyPin("5678"), false],
  ["a reset", (lock: AppLockController) => lock.disable(), false],
])(
  "what lay over the pages when the program was locked is left or gone after %s",
  async (_, open, isThere) => {
    const lock = new AppLockController(new SnapshotPreferences());
    const done: string[] = [];
    const video = playInPane(done);
    let hasMusic = true;
    const music = { closeWidget: () => (hasMusic = false) };
    closeForStrangers({ appLock: lock, video, music } as unknown as AppModels);
    await lock.setPin("1234");
    await lock.setDecoyPin("5678");
    void showModal("route", () => "a picture");
    done.length = 0;
    lock.lock();
    expect(done).toEqual(["suspend"]);
    await open(lock);
    expect(done.at(-1)).toBe(isThere ? "bringBack" : "end");
    expect([appOverlay.modals.length > 0, video.inPane !== null, hasMusic]).toEqual([
      isThere,
      isThere,
      isThere,
    ]);
    for (const modal of appOverlay.modals) appOverlay.removeModal(modal);
  },
);

it.each(["another account", "a log-out from elsewhere"])(
  "nothing of an account lies over what %s brings",
  (cause) => {
    const openAccounts = new ChangeNotifier();
    const auth = Object.assign(new ChangeNotifier(), { step: { kind: "ready" } });
    const drawer = new DrawerController();
    closeWithAccount({ openAccounts, auth, drawer, video: playInPane() } as unknown as AppModels);
    auth.notifyListeners();
    void showModal("route", () => "a picture");
    void appNavigator.push("legalDocument", { document: "terms" });
    drawer.open();
    if (cause === "another account") openAccounts.notifyListeners();
    else {
      auth.step = { kind: "loggingOut" };
      auth.notifyListeners();
    }
    expect([appOverlay.modals.length, appNavigator.canPop, drawer.isOpen]).toEqual([0, false, false]);
  },
);
