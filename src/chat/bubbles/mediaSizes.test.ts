/*
 * Checks the size rules with numbers alone, without rendering anything.
 */
import { expect, it } from "vitest";
import type { MessageLinkPreview } from "../../records/MessageLinkPreview.ts";
import { hasRoomForReactions, linkPreviewSize, mediaSize } from "./mediaSizes.ts";

// A row of 400 allows 288 × 360, so 1000 × 4000 is bound by its height and becomes 90 × 360. The
// comparison is approximate because factors such as 0.72 have no exact binary form.
it.each([
  ["a wide photo", 400, 4000, 1000, [288, 72]],
  ["a tall photo", 400, 1000, 4000, [90, 360]],
  ["one without a size", 1000, undefined, undefined, [340, 244.8]],
  ["a small one in a narrow row", 100, 10, 10, [160, 160]],
  ["a hair's breadth", 400, 9000, 9, [288, 40]],
])("%s", (_, rowWidth, imageWidth, imageHeight, [width, height]) => {
  const size = mediaSize({ imageWidth, imageHeight }, rowWidth);
  expect(size.width).toBeCloseTo(width!, 6);
  expect(size.height).toBeCloseTo(height!, 6);
});

// A small preview is at most 210 wide; a large one of 500 × 1000 would be 600 high at width 300,
// so the limit of 180 makes it 90 wide.
it.each([
  [false, 1000, 500, [210, 105]],
  [true, 1000, 500, [300, 150]],
  [true, 500, 1000, [90, 180]],
])("a link's picture (large: %s) of %i × %i", (showLargeMedia, imageWidth, imageHeight, [width, height]) => {
  const preview = { showLargeMedia, imageWidth, imageHeight } as MessageLinkPreview;
  expect(linkPreviewSize(preview, 300)).toEqual({ width, height });
});

// Five reactions need 290 of 288, so two lines: 60 fits within a third of 216, which is 72.
it.each([
  ["a photo", 288, 216, 5, true],
  ["a banner", 288, 40, 1, false],
  ["a photo that everybody likes", 288, 216, 20, false],
])("whether reactions leave %s to be seen", (_, width, height, count, hasRoom) => {
  expect(hasRoomForReactions({ width, height }, count)).toBe(hasRoom);
});
