import { expect, onTestFinished, test, vi } from "vitest";
import { TdJson } from "../TdJson.ts";
import { startTestClient } from "../testing/startTestClient.ts";
import { tellPresence } from "./tellPresence.ts";

test("the user is online while they work with the program", async () => {
  const { client, library } = await startTestClient();
  vi.useFakeTimers();
  onTestFinished(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });
  let hasFocus = true;
  vi.stubGlobal(
    "document",
    Object.assign(new EventTarget(), { visibilityState: "visible", hasFocus: () => hasFocus }),
  );
  vi.stubGlobal("window", Object.assign(new EventTarget(), { length: 0 }));
  const told = () => library.requests("setOption").map((request) => TdJson.obj(request, "value")?.value);

  tellPresence(client);
  expect(told()).toEqual([true]);
  vi.advanceTimersByTime(6 * 60_000);
  expect(told()).toEqual([true, false]);
  window.dispatchEvent(new Event("keydown"));
  expect(told()).toEqual([true, false, true]);
  hasFocus = false;
  window.dispatchEvent(new Event("blur"));
  vi.advanceTimersByTime(100);
  window.dispatchEvent(new Event("pointermove"));
  expect(told()).toEqual([true, false, true, false]);
  hasFocus = true;
  window.dispatchEvent(new Event("focus"));
  client.hideAccounts(true);
  expect(told()).toEqual([true, false, true, false, true, false]);
});
