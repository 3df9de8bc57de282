import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { type LifecycleState, lifecycleState, listenToLifecycle } from "./AppLifecycle.ts";

let hasFocus: boolean;

beforeEach(() => {
  vi.useFakeTimers();
  hasFocus = true;
  const document = { visibilityState: "visible", hasFocus: () => hasFocus };
  vi.stubGlobal("document", Object.assign(new EventTarget(), document));
  vi.stubGlobal("window", Object.assign(new EventTarget(), { length: 0 }));
  onTestFinished(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });
});

function listen(): LifecycleState[] {
  const told: LifecycleState[] = [];
  const listening = listenToLifecycle((state) => told.push(state));
  onTestFinished(() => listening.dispose());
  return told;
}

/** The keyboard goes or comes; within a frame the window hears nothing of it. */
function turn(isHere: boolean, isTold: boolean): void {
  hasFocus = isHere;
  if (isTold) window.dispatchEvent(new Event(isHere ? "focus" : "blur"));
}

it.each([
  ["the browser tells", true],
  ["nobody tells", false],
])("all hear when the user leaves and comes back, also who came meanwhile, if %s", (_, isTold) => {
  // Within a frame.
  if (!isTold) Object.assign(window, { length: 1 });
  const first = listen();
  vi.advanceTimersByTime(60_000);
  turn(false, isTold);
  vi.advanceTimersByTime(400);
  const second = listen();
  expect([first, lifecycleState()]).toEqual([["inactive"], "inactive"]);
  turn(true, isTold);
  vi.advanceTimersByTime(300);
  expect([first, second, lifecycleState()]).toEqual([["inactive", "resumed"], ["resumed"], "resumed"]);
});

it("nobody has left when the keyboard is nowhere for a moment, whoever asks", () => {
  const told = listen();
  // Whenever it next looks by itself.
  for (let wait = 0; wait < 300; wait += 10) {
    vi.advanceTimersByTime(wait);
    turn(false, true);
    vi.advanceTimersByTime(50);
    expect(lifecycleState()).toBe("resumed");
    turn(true, false);
  }
  expect(told).toEqual([]);
});

it("a window that nobody touches hardly ever wakes up", () => {
  listen();
  vi.advanceTimersByTime(10_000);
  const look = vi.spyOn(document, "hasFocus");
  vi.advanceTimersByTime(60_000);
  expect(look.mock.calls.length).toBeLessThan(20);
});
