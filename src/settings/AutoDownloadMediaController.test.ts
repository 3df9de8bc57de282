/*
 * Runs the controller against a fake client and a test platform: how runs that overlap are joined,
 * how a refused choice is undone, and which choice counts on which network.
 */
import { expect, it } from "vitest";
import { Broadcast } from "../base/Broadcast.ts";
import { Deferred } from "../base/Deferred.ts";
import { createTestPlatform } from "../platform/testing/createTestPlatform.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import { TdJson } from "../tdlib/TdJson.ts";
import type { TdObject } from "../tdlib/TdObject.ts";
import type { TdUpdate } from "../tdlib/TdUpdate.ts";
import { AutoDownloadMediaController } from "./AutoDownloadMediaController.ts";

/**
 * Starts a controller whose surroundings the test steers. Each request is noted as its network
 * type and photo limit, and is then answered by whatever answerWith set last.
 */
function start() {
  const updates = new Broadcast<TdUpdate>();
  const sent: string[] = [];
  let answer: () => Promise<TdObject> = async () => ({ "@type": "ok" });
  const query = (request: TdObject) => {
    const settings = TdJson.obj(request, "settings")!;
    sent.push(`${TdJson.obj(request, "type")?.["@type"]} ${settings.max_photo_file_size}`);
    return answer();
  };
  let isMobile = false;
  // The controller's question whether the network is mobile gets the current value of isMobile.
  const platform = createTestPlatform({ invoke: () => isMobile });
  const client = { query, subscribe: () => updates } as unknown as TdClient;
  const controller = new AutoDownloadMediaController(client, platform);
  controller.start();
  const ready: TdUpdate = {
    "@type": "updateAuthorizationState",
    authorization_state: { "@type": "authorizationStateReady" },
  };
  return {
    controller,
    preferences: platform.preferences,
    sent,
    // Switches to the other kind of network and announces it, which makes the controller ask
    // again.
    travel: () => {
      isMobile = !isMobile;
      platform.networkChanges.add();
    },
    becomeReady: () => updates.add(ready),
    answerWith: (next: () => Promise<TdObject>) => {
      answer = next;
    },
  };
}

it("tells each account that becomes ready, once more after a run that was under way", async () => {
  const { controller, sent, becomeReady, answerWith } = start();
  const reply = new Deferred<TdObject>();
  // The answer is held back, so the first run stays under way while the following calls arrive.
  answerWith(() => reply.promise);
  becomeReady();
  becomeReady();
  const isSet = controller.setWifiHighResImages(true);
  // Resolves although no answer has come: during a run, apply only asks for another one and
  // returns.
  await isSet;
  expect(sent).toEqual(["networkTypeMobile 0", "networkTypeWiFi 0"]);
  reply.resolve({ "@type": "ok" });
  // Two calls came during the first run, but they lead to one more run of two requests: 4 in all,
  // not 6.
  await expect.poll(() => sent.length).toBe(4);
  // The second run reads the choices anew; 20971520 is 20 * 1024 * 1024.
  expect(sent.slice(2)).toEqual(["networkTypeMobile 0", "networkTypeWiFi 20971520"]);
});

it("takes a choice back that TDLib refuses", async () => {
  const { controller, preferences, answerWith } = start();
  answerWith(() => Promise.reject(new Error("refused")));
  await expect(controller.setMobileHighResImages(true)).rejects.toThrow("refused");
  // The choice was already changed when the refusal came, so this shows that it was set back and
  // that the run ended.
  expect([controller.mobileHighResImages, controller.isApplying]).toEqual([false, false]);
  expect(preferences.get("autoDownload.highResImages.mobile")).toBe(false);
});

it("lets photos come in full as the user chose for the network that the machine is in", async () => {
  const { controller, travel } = start();
  await controller.setMobileHighResImages(true);
  // The machine starts on Wi-Fi, so the choice for mobile networks has no effect yet.
  expect(controller.loadsLargePhotos).toBe(false);
  travel();
  // Polled, since the controller learns the network from an asynchronous call.
  await expect.poll(() => controller.loadsLargePhotos).toBe(true);
  travel();
  await expect.poll(() => controller.loadsLargePhotos).toBe(false);
});
