import { describe, expect, it } from "vitest";
import { buildTelegramMediaAlbumLayout, type MediaAlbumItem } from "./buildTelegramMediaAlbumLayout.ts";

const bounds = { width: 300, minRowHeight: 82, maxRowHeight: 230, maxSingleHeight: 400 };
const wide = { width: 800, height: 600 };
const tall = { width: 600, height: 800 };

const layout = (items: readonly MediaAlbumItem[], changes = {}) =>
  buildTelegramMediaAlbumLayout(items, { ...bounds, ...changes });

it.each([
  ["one without a size", [{}], [300, 300]],
  ["a panorama", [{ width: 3000, height: 500 }], [300, 120]],
  ["a strip", [{ width: 500, height: 3000 }], [140, 400]],
  ["two wide ones side by side", [wide, wide], [300, 111.375]],
  ["nothing", [], [0, 0]],
])("%s", (_, items, [width, height]) => {
  expect(layout(items)).toMatchObject({ width, height });
});

it("puts two over one where that comes nearest to the wanted height", () => {
  const { tiles, height } = layout([tall, wide, wide]);
  const rounded = tiles.map((tile) => [tile.left, tile.top, tile.width, tile.height].map(Math.round));
  expect(rounded).toEqual([
    [0, 0, 127, 127],
    [130, 0, 170, 127],
    [0, 130, 300, 225],
  ]);
  expect(height).toBeCloseTo(355.2857, 3);
});

describe("every number of pictures", () => {
  it.each([2, 3, 4, 5, 6, 7, 8, 9, 10, 12])("%i fill the width to the edge", (count) => {
    const items = Array.from({ length: count }, (_, index) => (index % 3 === 0 ? tall : wide));
    const { tiles, height } = layout(items, { gap: 4 });
    expect(tiles).toHaveLength(Math.min(count, 10));
    const lastOfRows = tiles.filter((tile, index) => tile.top !== tiles[index + 1]?.top);
    for (const { left, width } of lastOfRows) expect(left + width).toBeCloseTo(300, 6);
    const bottom = tiles.at(-1)!;
    expect(bottom.top + bottom.height).toBeCloseTo(height, 6);
  });
});
