import { expect, test, vi } from "vitest";
import { playSavedSound } from "../../src/notifications/playSavedSound.ts";
import { SimulatedAccount } from "../chat/SimulatedAccount.ts";

test("a notification sound that the user keeps at Telegram is loaded before it plays, unless that takes too long", async () => {
  const played: string[] = [];
  const Sound = class {
    constructor(private readonly address: string) {}
    async play() {
      played.push(this.address);
    }
    pause() {}
  };
  vi.stubGlobal("Audio", Sound);
  const simulated = await SimulatedAccount.start();
  const { td } = simulated.account;
  const { notification_sounds } = await td.query({ "@type": "getSavedNotificationSounds" });
  await playSavedSound(td, notification_sounds[0]!.id);
  expect(played).toEqual([expect.stringMatching(/tram-bell\.mp3$/)]);
  // Its file took so long that nobody knows any more what it means.
  vi.spyOn(performance, "now").mockReturnValueOnce(-60_000);
  await playSavedSound(td, notification_sounds[0]!.id);
  expect(played).toHaveLength(1);
  simulated.close();
  vi.unstubAllGlobals();
});
