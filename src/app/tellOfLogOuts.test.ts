import { expect, it, vi } from "vitest";
import type { LogOutNews } from "../auth/AccountStore.ts";
import { Broadcast } from "../base/Broadcast.ts";
import { confirmDialog } from "../components/overlay/confirmDialog.tsx";
import { SnapshotPreferences } from "../platform/Preferences.ts";
import { AppLockController } from "../settings/protection/AppLockController.ts";
import { tellOfLogOuts } from "./tellOfLogOuts.ts";

vi.mock("../components/overlay/confirmDialog.tsx", () => ({
  confirmDialog: vi.fn(() => new Promise(() => {})),
}));

const [own, decoy] = ["1234", "9876"];

async function begin() {
  const lock = new AppLockController(new SnapshotPreferences());
  await lock.setPin(own);
  await lock.setDecoyPin(decoy);
  const logOutNews = new Broadcast<LogOutNews>();
  tellOfLogOuts({ logOutNews }, lock);
  const dialog = vi.mocked(confirmDialog).mockClear();
  return { lock, logOutNews, dialog };
}

it.each([
  { who: "whoever is there", steps: [], told: [1] },
  { who: "the user, once they are back", steps: ["lock", own], told: [0, 1] },
  { who: "the user, and nobody with the decoy PIN", steps: ["lock", decoy, "lock", own], told: [0, 0, 0, 1] },
  { who: "nobody who came in without the PIN", steps: ["lock", "reset"], told: [0, 0] },
])("tells $who whose session was ended, and of their words", async ({ steps, told }) => {
  const { lock, logOutNews, dialog } = await begin();
  if (steps.length > 0) lock.lock();
  logOutNews.add({ kind: "endedElsewhere", name: "Mara", words: ["At the station"] });
  const seen = [dialog.mock.calls.length];
  for (const step of steps.slice(1)) {
    if (step === "lock") lock.lock();
    else if (step === "reset") await lock.disable();
    else lock.verifyPin(step);
    seen.push(dialog.mock.calls.length);
  }
  expect(seen).toEqual(told);
});

it("shows the words to nobody who comes in while their dialog is open, and to the user again", async () => {
  const { lock, logOutNews, dialog } = await begin();
  let close = (_: boolean) => {};
  dialog.mockImplementationOnce(() => new Promise((resolve) => (close = resolve)));
  logOutNews.add({ kind: "endedElsewhere", words: ["At the station"] });
  const seen = [];
  for (const pin of [decoy, own]) {
    lock.lock();
    lock.verifyPin(pin);
    // As all that lies over the pages of whom the PIN hides.
    close(false);
    await new Promise((resolve) => setTimeout(resolve));
    seen.push(dialog.mock.calls.length);
  }
  expect(seen).toEqual([1, 2]);
  expect(dialog.mock.lastCall?.[0].words).toBe("At the station");
});
