import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { FrameTask } from "./FrameTask.ts";

let frames: (() => void)[];

beforeEach(() => {
  vi.useFakeTimers();
  frames = [];
  vi.stubGlobal("requestAnimationFrame", (run: () => void) => frames.push(run));
  vi.stubGlobal("cancelAnimationFrame", (id: number) => delete frames[id - 1]);
  vi.stubGlobal("document", { hidden: true });
  onTestFinished(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });
});

it("works seldom while nobody sees the window, and at once when somebody does", async () => {
  const run = vi.fn();
  const task = new FrameTask(run);
  for (let time = 0; time < 10_000; time += 20) {
    task.schedule();
    vi.advanceTimersByTime(20);
  }
  expect(run.mock.calls.length).toBeGreaterThan(5);
  expect(run.mock.calls.length).toBeLessThan(12);

  run.mockClear();
  task.schedule();
  for (const draw of frames) draw?.();
  vi.useRealTimers();
  await vi.waitFor(() => expect(run).toHaveBeenCalledOnce());
});
