import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Sight } from "./Sight.ts";

const rows = ["a", "b", "c", "d", "e"].map((id) => ({ id }));
const atRest = { rows, view: { isMovedByHand: false } };
const byHand = { rows, view: { isMovedByHand: true } };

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
    seen = sight.look([{ row: "a", top, isEndInView: true }], atRest);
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
    for (const row of sight.look([{ row: inView, top: 0, isEndInView: true }], atRest)) seen.add(row);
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

test("what the reader's own hand moved past was done with, also when it was never drawn", () => {
  const sight = new Sight(() => {});
  expect(sight.look([{ row: "b", top: 0, isEndInView: true }], atRest)).toEqual([]);
  expect(sight.look([{ row: "e", top: 0, isEndInView: true }], byHand)).toEqual(["b", "c", "d", "e"]);
  // The program leads them elsewhere.
  expect(sight.look([{ row: "a", top: 0, isEndInView: true }], atRest)).toEqual([]);
  expect(sight.look([{ row: "b", top: 0, isEndInView: true }], byHand)).toEqual(["a", "b"]);
  sight.dispose();
});
