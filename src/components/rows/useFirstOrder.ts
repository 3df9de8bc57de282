import { useMemo, useRef } from "react";

/**
 * Items in the order in which they were first seen here, new ones last: who gets something mustn't change places while
 * somebody chooses. What another question finds has an order of its own.
 */
export function useFirstOrder<T, K>(items: readonly T[], keyOf: (item: T) => K, question = ""): readonly T[] {
  const places = useRef({ question, of: new Map<K, number>() });
  if (places.current.question !== question) places.current = { question, of: new Map() };
  const current = places.current.of;
  return useMemo(() => {
    for (const item of items) if (!current.has(keyOf(item))) current.set(keyOf(item), current.size);
    return items.toSorted((a, b) => current.get(keyOf(a))! - current.get(keyOf(b))!);
  }, [items, current]);
}
