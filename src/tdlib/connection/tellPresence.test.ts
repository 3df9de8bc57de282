import { afterEach, describe, expect, onTestFinished, test, vi } from "vitest";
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

describe("whoever sends a file", () => {
  const start = async () => {
    const { client, library } = await startTestClient();
    vi.useFakeTimers();
    vi.stubGlobal("window", new EventTarget());
    tellPresence(client, Object.assign(new ChangeNotifier(), { locked: false }));
    const tell = (uploaded_size: number, is_uploading_active = true) => {
      const remote = { uploaded_size, is_uploading_active };
      library.push({
        "@type": "updateFile",
        file: { "@type": "file", id: 5, size: 1000, local: {}, remote },
      });
    };
    const told = () => library.requests("setOption").map((request) => TdJson.obj(request, "value")?.value);
    return { client, library, tell, told };
  };
  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });

  test("stays online on a quick line, for however long, and until its message is there", async () => {
    const { tell, told } = await start();
    for (let part = 0; part < 1000; part += 1) {
      tell(part);
      // Now and then nothing comes for a while.
      await vi.advanceTimersByTimeAsync(part % 100 === 0 ? 4000 : 100);
    }
    tell(1000);
    await vi.advanceTimersByTimeAsync(20_000);
    expect(told()).toEqual([true]);
  });

  test("is away while it goes slowly, though its parts come together, and back at its end or on a quicker line", async () => {
    const { library, tell, told } = await start();
    library.answer("getDefaultMessageAutoDeleteTime", { "@type": "messageAutoDeleteTime", time: 0 });
    let part = 0;
    for (let round = 0; round < 5; round += 1) {
      for (let connection = 0; connection < 8; connection += 1) tell(part++);
      await vi.advanceTimersByTimeAsync(9000);
    }
    expect(told()).toEqual([true, false]);
    for (let more = 0; more < 20; more += 1) {
      tell(part++);
      await vi.advanceTimersByTimeAsync(100);
    }
    expect(told()).toEqual([true, false, true]);
    await vi.advanceTimersByTimeAsync(6000);
    expect(told()).toEqual([true, false, true, false]);
    tell(part, false);
    expect(told()).toEqual([true, false, true, false, true]);
  });

  test("is online for a moment when the line seems dead, so that TDLib notices it", async () => {
    const { library, tell, told } = await start();
    library.answer("getDefaultMessageAutoDeleteTime", library.never);
    tell(0);
    await vi.advanceTimersByTimeAsync(34_000);
    expect(told()).toEqual([true, false]);
    await vi.advanceTimersByTimeAsync(4000);
    expect(told()).toEqual([true, false, true]);
  });
});
