import { expect, it } from "vitest";
import { popupPosition } from "./popupPosition.ts";

const space = { width: 400, height: 600 };
const popup = { width: 200, height: 150 };

it.each([
  ["below its anchor", { x: 40, y: 100, width: 60, height: 40 }, { x: 40, y: 146 }],
  ["aligned to the right on the right half", { x: 340, y: 100, width: 40, height: 40 }, { x: 180, y: 146 }],
  ["above when there is no room below", { x: 40, y: 500, width: 60, height: 40 }, { x: 40, y: 344 }],
  ["inside the space where neither fits", { x: 395, y: 10, width: 5, height: 585 }, { x: 192, y: 442 }],
])("lies %s", (_, anchor, expected) => {
  expect(popupPosition(anchor, popup, space)).toEqual(expected);
});
