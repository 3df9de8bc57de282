import { expect, onTestFinished, test, vi } from "vitest";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { LifecycleState } from "../../platform/AppLifecycle.ts";
import { TdJson } from "../TdJson.ts";
import { startTestClient } from "../testing/startTestClient.ts";
import { tellPresence } from "./tellPresence.ts";

const here = vi.hoisted(() => ({ state: "resumed", tell: (_: string) => {} }));
vi.mock("../../platform/AppLifecycle.ts", () => ({
  lifecycleState: () => here.state,
  listenToLifecycle: (listener: (state: string) => void) => {
    here.tell = listener;
  },
}));

function turn(state: LifecycleState): void {
  here.state = state;
  here.tell(state);
}

test("the user is online while they work with the program", async () => {
  const { client, library } = await startTestClient();
  vi.useFakeTimers();
  onTestFinished(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });
  vi.stubGlobal("window", new EventTarget());
  const told = () => library.requests("setOption").map((request) => TdJson.obj(request, "value")?.value);

  const lock = Object.assign(new ChangeNotifier(), { locked: false });
  const turnLock = (locked: boolean) => {
    lock.locked = locked;
    lock.notifyListeners();
  };
  tellPresence(client, lock);
  expect(told()).toEqual([true]);
  vi.advanceTimersByTime(6 * 60_000);
  expect(told()).toEqual([true, false]);
  window.dispatchEvent(new Event("keydown"));
  expect(told()).toEqual([true, false, true]);
  turn("inactive");
  window.dispatchEvent(new Event("pointermove"));
  expect(told()).toEqual([true, false, true, false]);
  turn("resumed");
  expect(told()).toEqual([true, false, true, false, true]);
  turnLock(true);
  window.dispatchEvent(new Event("keydown"));
  expect(told()).toEqual([true, false, true, false, true, false]);
  turnLock(false);
  client.hideAccounts(true);
  expect(told()).toEqual([true, false, true, false, true, false, true, false]);
});

test("whoever sends a file over a slow line isn't called online until it is there", async () => {
  const { client, library } = await startTestClient();
  vi.useFakeTimers();
  onTestFinished(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });
  vi.stubGlobal("window", new EventTarget());
  const told = () => library.requests("setOption").map((request) => TdJson.obj(request, "value")?.value);
  const upload = (is_uploading_active: boolean) => {
    const file = { "@type": "file", id: 5, size: 1000, local: {}, remote: { is_uploading_active } };
    library.push({ "@type": "updateFile", file });
  };
  tellPresence(client, Object.assign(new ChangeNotifier(), { locked: false }));
  upload(true);
  await vi.advanceTimersByTimeAsync(1000);
  upload(false);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(told()).toEqual([true]);
  upload(true);
  await vi.advanceTimersByTimeAsync(5000);
  expect(told()).toEqual([true, false]);
  upload(false);
  await vi.advanceTimersByTimeAsync(0);
  expect(told()).toEqual([true, false, true]);
});
