import { useCallback, useRef } from "react";
import type { Listenable } from "./ChangeNotifier.ts";
import { useFollowed } from "./useFollowed.ts";

/**
 * Reads a value from a model and redraws only when that value changed.
 * A selector that builds a new object each time needs `isEqual` (see `shallowEqual`).
 */
export function useSelector<M extends Listenable, T>(
  model: M,
  select: (model: M) => T,
  isEqual: (a: T, b: T) => boolean = Object.is,
): T {
  const last = useRef<{ value: T } | null>(null);
  const follow = useCallback((onChange: () => void) => model.addListener(onChange), [model]);
  const read = () => {
    const value = select(model);
    if (last.current && isEqual(last.current.value, value)) return last.current.value;
    last.current = { value };
    return value;
  };
  return useFollowed(follow, read);
}

/** Equality of lists and plain objects by their members. */
export function shallowEqual<T>(a: T, b: T): boolean {
  if (Object.is(a, b)) return true;
  if (typeof a !== "object" || typeof b !== "object" || a === null || b === null) return false;
  const keys = Object.keys(a) as (keyof T)[];
  return keys.length === Object.keys(b).length && keys.every((key) => Object.is(a[key], b[key]));
}
