import { expect, it, vi } from "vitest";
import { nextTask } from "./nextTask.ts";

it("one that fails doesn't keep the others from running", async () => {
  const report = vi.spyOn(console, "error").mockReturnValue();
  nextTask(() => {
    throw new Error("broken");
  });
  await new Promise<void>(nextTask);
  expect(report).toHaveBeenCalledOnce();
});
