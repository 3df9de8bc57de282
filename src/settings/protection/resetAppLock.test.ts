import { expect, it } from "vitest";
import type { AuthManager } from "../../auth/AuthManager.ts";
import { SnapshotPreferences } from "../../platform/Preferences.ts";
import { AppLockController } from "./AppLockController.ts";
import { resetAppLock } from "./resetAppLock.ts";

it("opens the lock only after every account and its backup is gone", async () => {
  const lock = new AppLockController(new SnapshotPreferences());
  await lock.setPin("1234");
  lock.lock();
  const steps: string[] = [];
  lock.addListener(() => steps.push("open"));
  const step = async (name: string) => void steps.push(`${name} ${lock.locked}`);
  await resetAppLock(lock, {
    client: { configuredSlots: [0, 1, 2], activeSlot: 1 },
    accounts: { logOutAccount: (slot) => step(`out ${slot}`) },
    backups: { deleteAll: () => step("backups") },
    auth: {} as AuthManager,
  });
  expect(steps).toEqual(["out 0 true", "out 2 true", "out 1 true", "backups true", "open"]);
});
