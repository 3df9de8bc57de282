import { expect, it, vi } from "vitest";
import { EdgeLoader } from "./EdgeLoader.ts";

vi.stubGlobal("requestAnimationFrame", setImmediate);

it.each([
  ["the first loaded message", { offset: 0, distanceToEnd: 900 }, ["older"]],
  ["the last one", { offset: 900, distanceToEnd: 0 }, ["newer"]],
  ["one between them", { offset: 450, distanceToEnd: 450 }, []],
])("a quote that led to %s leaves a way on: the wheel turns no further", async (_, place, expected) => {
  const view = { height: 800, isMovingUp: false, ...place };
  const asked: string[] = [];
  const load = (end: string) => async () => {
    asked.push(end);
    view.offset += 2000;
    view.distanceToEnd += 2000;
    return true;
  };
  const model = {
    canLoadOlder: true,
    canLoadNewer: true,
    loadOlder: load("older"),
    loadNewer: load("newer"),
    olderEnd: { state: "idle" },
    newerEnd: { state: "idle" },
  };
  new EdgeLoader(model as never, () => view as never).fill(false);
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(asked).toEqual(expected);
});
