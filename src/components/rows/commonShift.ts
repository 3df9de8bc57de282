import type { ItemKey } from "./useActiveItem.ts";

/** Rows that lay together somewhere in a list. */
export interface SeenRows {
  readonly first: number;
  readonly keys: readonly ItemKey[];
}

/** How far a row is looked for from where it was. */
const reach = 100;

/** By how many positions most of the rows have moved down; 0 when they don't agree. */
export function commonShift(seen: SeenRows, count: number, keyAt: (index: number) => ItemKey): number {
  const votes = new Map<number, number>();
  for (const [offset, key] of seen.keys.entries()) {
    const shift = shiftOf(key, seen.first + offset, count, keyAt);
    if (shift !== undefined) votes.set(shift, (votes.get(shift) ?? 0) + 1);
  }
  const winner = [...votes].find(([, number]) => number > seen.keys.length / 2);
  return winner ? winner[0] : 0;
}

function shiftOf(
  key: ItemKey,
  index: number,
  count: number,
  keyAt: (index: number) => ItemKey,
): number | undefined {
  for (let distance = 0; distance <= reach; distance++) {
    if (index + distance < count && keyAt(index + distance) === key) return distance;
    if (distance <= index && index - distance < count && keyAt(index - distance) === key) return -distance;
  }
  return undefined;
}
