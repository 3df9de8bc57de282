import { expect, it, vi } from "vitest";
import type { MusicPlayerController } from "../media/sound/MusicPlayerController.ts";
import { SnapshotPreferences } from "../platform/Preferences.ts";
import { AppLockController } from "../settings/protection/AppLockController.ts";
import { guardSound } from "./guardSound.ts";

it("music outlives the lock, but not the decoy PIN", async () => {
  const lock = new AppLockController(new SnapshotPreferences());
  await lock.setPin("1234");
  await lock.setDecoyPin("5678");
  const closeWidget = vi.fn();
  guardSound(lock, { closeWidget } as Partial<MusicPlayerController> as MusicPlayerController);
  lock.lock();
  lock.verifyPin("1234");
  expect(closeWidget).not.toHaveBeenCalled();
  lock.lock();
  lock.verifyPin("5678");
  expect(closeWidget).toHaveBeenCalled();
});
