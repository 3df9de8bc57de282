import { type RefObject, useLayoutEffect, useRef } from "react";

/**
 * The field whose arrow keys walk through a list. It keeps the keyboard, so it has to say which row they are at:
 * else Enter chooses what nobody heard.
 */
export function useFieldAbove(listId: string, rowId: string | undefined): RefObject<Element | null> {
  const field = useRef<Element>(null);
  useLayoutEffect(() => {
    const { current } = field;
    if (!current || !rowId) return;
    current.setAttribute("aria-controls", listId);
    current.setAttribute("aria-activedescendant", rowId);
    return () => {
      current.removeAttribute("aria-controls");
      current.removeAttribute("aria-activedescendant");
    };
  }, [listId, rowId]);
  return field;
}
