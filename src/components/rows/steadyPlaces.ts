import type { SeenRows } from "./commonShift.ts";
import type { ItemKey } from "./useActiveItem.ts";

/**
 * Rows that somebody aims at keep their places: gives for each place of the list the present index of what stands there, or
 * undefined where it has gone. When none of them is left, it is another list.
 */
export function steadyPlaces(
  held: SeenRows,
  count: number,
  keyAt: (index: number) => ItemKey,
): readonly (number | undefined)[] {
  const present = new Map<ItemKey, number | undefined>(held.keys.map((key) => [key, undefined]));
  const others: number[] = [];
  for (let index = 0; index < count; index++) {
    const key = keyAt(index);
    if (present.has(key)) present.set(key, index);
    else others.push(index);
  }
  if (others.length === count) return others;
  const above = Array.from({ length: held.first }, (_, place) => others[place]);
  return [...above, ...present.values(), ...others.slice(held.first)];
}
