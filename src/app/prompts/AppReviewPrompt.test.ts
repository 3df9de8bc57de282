import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { appOverlay } from "../../components/overlay/Overlay.ts";
import { appNavigator } from "../../navigation/Navigator.ts";
import { createTestPlatform } from "../../platform/testing/createTestPlatform.ts";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { AppReviewPrompt } from "./AppReviewPrompt.ts";
import { quietMoment } from "./quietMoment.ts";

/**
 * Read through a closure at each check, so a test can cover or uncover the program while a
 * question is already waiting.
 */
let isCovered = false;
const day = 24 * 60 * 60 * 1000;

beforeEach(() => {
  vi.useFakeTimers({ now: 1_700_000_000_000 });
  vi.stubGlobal("document", { activeElement: null });
  // A bare `EventTarget` will do: `quietMoment` only listens for key presses on it, and a test
  // sends them.
  vi.stubGlobal("window", new EventTarget());
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

async function start(storeUrl: string) {
  const { client, library } = await startTestClient();
  const platform = createTestPlatform({ settings: { storeUrl } });
  const opened = vi.fn(async () => {});
  new AppReviewPrompt(() => quietMoment(() => isCovered)).start(client, {
    ...platform,
    openExternal: opened,
  });
  const send = async (messages: number) => {
    for (let sent = 0; sent < messages; sent += 1) library.push({ "@type": "updateMessageSendSucceeded" });
    // Outlasts the prompt's delay of 2000 ms.
    await vi.advanceTimersByTimeAsync(2100);
    const question = appOverlay.modals.at(-1);
    // A modal left in the overlay would keep the next `quietMoment` waiting, and the next `send`
    // would find it again. The test can still answer it through `close`.
    if (question) appOverlay.removeModal(question);
    return question;
  };
  return { platform, opened, send };
}

it("asks after ten sent messages, again two weeks after a no, and never after a yes", async () => {
  const { platform, opened, send } = await start("https://store.example/zelk");
  expect(await send(9)).toBeUndefined();
  (await send(3))!.close(false);
  await vi.advanceTimersByTimeAsync(13 * day);
  expect(await send(1)).toBeUndefined();
  await vi.advanceTimersByTimeAsync(day);
  (await send(1))!.close(true);
  // Moves no time, but lets the promises behind the answer run on.
  await vi.advanceTimersByTimeAsync(0);
  expect(opened).toHaveBeenCalledWith("https://store.example/zelk");
  expect(await send(20)).toBeUndefined();
  // 9 + 3 + 1 + 1 = 14: the last twenty no longer count, since the yes came before them.
  expect(platform.preferences.getInt("appReview.sentCount")).toBe(14);
});

it("asks nothing when there is no place to rate the program", async () => {
  const { send } = await start("");
  expect(await send(12)).toBeUndefined();
});

it("waits until nobody types, nothing else is open and the program is unlocked", async () => {
  const { send } = await start("https://store.example/zelk");
  const field = { matches: (what: string) => what !== "iframe", closest: () => null, parentElement: null };
  vi.stubGlobal("document", { activeElement: field });
  expect(await send(10)).toBeUndefined();
  await vi.advanceTimersByTimeAsync(15_000);
  window.dispatchEvent(new Event("keydown"));
  expect(await send(1)).toBeUndefined();
  isCovered = true;
  // Longer than the typing pause of 20 s, so from here on the cover alone holds the question back.
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await send(1)).toBeUndefined();
  void appNavigator.push("settings", {});
  isCovered = false;
  expect(await send(1)).toBeUndefined();
  appNavigator.popToRoot();
  expect(await send(1)).toBeDefined();
});
