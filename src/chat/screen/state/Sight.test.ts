import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Sight } from "./Sight.ts";

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
  vi.stubGlobal("requestAnimationFrame", (run: () => void) => setTimeout(run, 16));
  vi.stubGlobal("cancelAnimationFrame", clearTimeout);
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("what stood for a moment was seen, also after somebody left and came back just before that", () => {
  let top = 0;
  let seen: readonly unknown[] = [];
  const look = () => {
    seen = sight.look([{ row: "a", top }], { isMovedByHand: false, isComing: false });
  };
  const sight = new Sight(look);
  look();
  vi.advanceTimersByTime(90);
  // It moves by itself.
  top = -50;
  look();
  vi.advanceTimersByTime(90);
  expect(seen).toEqual([]);
  // The moment is over, and the frame for the last look is on its way.
  vi.advanceTimersByTime(35);
  sight.dispose();
  look();
  vi.advanceTimersByTime(200);
  expect(seen).toHaveLength(1);
});

test("what was gone before it was drawn wasn't seen, however busy the page was", () => {
  const frames: (() => void)[] = [];
  vi.stubGlobal("requestAnimationFrame", (run: () => void) => frames.push(run));
  const draw = () => {
    for (const run of frames.splice(0)) run();
  };
  let inView = "a";
  const seen = new Set<string>();
  const look = () => {
    const rows = sight.look([{ row: inView, top: 0 }], { isMovedByHand: true, isComing: false });
    for (const { row } of rows) seen.add(row);
  };
  const sight = new Sight(look);
  look();
  vi.advanceTimersByTime(300);
  look();
  draw();
  inView = "b";
  look();
  for (let frame = 0; frame < 10; frame++) {
    draw();
    vi.advanceTimersByTime(16);
  }
  expect([...seen]).toEqual(["b"]);
});
