import { useMemo, useRef } from "react";

/**
 * Items in the order in which they were first seen here, new ones last: who gets something mustn't change places while
 * somebody chooses.
 */
export function useFirstOrder<T>(items: readonly T[], keyOf: (item: T) => number): readonly T[] {
  const places = useRef(new Map<number, number>());
  const { current } = places;
  return useMemo(() => {
    for (const item of items) if (!current.has(keyOf(item))) current.set(keyOf(item), current.size);
    return items.toSorted((a, b) => current.get(keyOf(a))! - current.get(keyOf(b))!);
  }, [items, current]);
}
