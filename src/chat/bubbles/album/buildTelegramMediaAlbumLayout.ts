export interface MediaAlbumItem {
  readonly width?: number;
  readonly height?: number;
}

export interface AlbumTile {
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

export interface MediaAlbumLayout {
  readonly width: number;
  readonly height: number;
  /** One for each item, up to ten. */
  readonly tiles: readonly AlbumTile[];
}

interface MediaAlbumBounds {
  readonly width: number;
  readonly minRowHeight: number;
  readonly maxRowHeight: number;
  readonly maxSingleHeight: number;
  readonly minSingleHeight?: number;
  readonly gap?: number;
}

interface Attempt {
  readonly height: number;
  readonly tiles: readonly AlbumTile[];
  readonly cost: number;
}

const maxAlbumTiles = 10;
const maxRows = 4;
const maxRowLength = 3;

/** Arranges pictures in rows that fill the width, near a height that suits their number. */
export function buildTelegramMediaAlbumLayout(
  items: readonly MediaAlbumItem[],
  bounds: MediaAlbumBounds,
): MediaAlbumLayout {
  const { width } = bounds;
  const shown = items.slice(0, maxAlbumTiles);
  if (shown.length === 0 || !(width > 0)) return { width: 0, height: 0, tiles: [] };
  if (shown.length === 1) return singleLayout(ratioOf(shown[0]!), bounds);

  const gentle = shown.map((item) => clamp(ratioOf(item), 0.45, 2.35));
  const isWide = sum(gentle) / gentle.length > 1.1;
  const ratios = gentle.map((ratio) => (isWide ? clamp(ratio, 1, 1.7) : clamp(ratio, 0.66667, 1)));
  const attempts = rowPlans(ratios.length).map((plan) => arrange(plan, ratios, bounds));
  // Of equally good ones the first wins.
  const { height, tiles } = attempts.reduce((best, next) => (next.cost < best.cost ? next : best));
  return { width, height, tiles };
}

function singleLayout(natural: number, bounds: MediaAlbumBounds): MediaAlbumLayout {
  const { width, maxSingleHeight, minSingleHeight = 120 } = bounds;
  const ratio = clamp(natural, 0.35, 3);
  const height = Math.max(Math.min(width / ratio, maxSingleHeight), minSingleHeight);
  const size = { width: height === width / ratio ? width : Math.min(width, height * ratio), height };
  return { ...size, tiles: [{ left: 0, top: 0, ...size }] };
}

/** All ways to spread so many pictures over rows, those with short rows on top first. */
function rowPlans(count: number, rows = maxRows): number[][] {
  if (count === 0) return [[]];
  if (rows === 0) return [];
  return [1, 2, 3]
    .filter((length) => length <= Math.min(count, maxRowLength))
    .flatMap((length) => rowPlans(count - length, rows - 1).map((rest) => [length, ...rest]));
}

function arrange(plan: readonly number[], ratios: readonly number[], bounds: MediaAlbumBounds): Attempt {
  const { width, gap = 3, minRowHeight, maxRowHeight } = bounds;
  const tiles: AlbumTile[] = [];
  let cost = 0;
  let top = 0;
  for (const length of plan) {
    const row = ratios.slice(tiles.length, tiles.length + length);
    const height = (width - gap * (length - 1)) / sum(row);
    cost += Math.max(0, minRowHeight - height) * 2.2 + Math.max(0, height - maxRowHeight) * 1.5;
    if (length === 1) cost += height * 0.18;
    let left = 0;
    for (const [index, ratio] of row.entries()) {
      // The last one takes what rounding left over.
      const tileWidth = index === length - 1 ? width - left : ratio * height;
      tiles.push({ left, top, width: tileWidth, height });
      cost += Math.max(0, 0.18 * width - tileWidth) * 2;
      left += tileWidth + gap;
    }
    top += height + gap;
  }
  const height = top - gap;
  return { height, tiles, cost: cost + shapeCost(plan, height, width, cost) };
}

/** What speaks against the arrangement as a whole. */
function shapeCost(plan: readonly number[], height: number, width: number, rowCost: number): number {
  const count = sum(plan);
  let cost = Math.abs(height - targetShare(count) * width);
  if (count === 2 && plan.length === 2) cost += 0.45 * width;
  if (count >= 3 && plan.length === 1) cost += 0.35 * width;
  const isTopHeavy = plan.some((length, row) => length > (plan[row + 1] ?? maxRowLength));
  return isTopHeavy ? (rowCost + cost) * 1.18 - rowCost : cost;
}

function targetShare(count: number): number {
  if (count === 2) return 0.58;
  if (count === 4) return 0.95;
  return count <= 6 ? 1.05 : 1.18;
}

function ratioOf({ width = 0, height = 0 }: MediaAlbumItem): number {
  return width >= 1 && height >= 1 ? width / height : 1;
}

function clamp(value: number, min: number, max: number): number {
  return Math.max(min, Math.min(value, max));
}

function sum(values: readonly number[]): number {
  return values.reduce((total, value) => total + value, 0);
}
