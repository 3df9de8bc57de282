import { createContext, useContext } from "react";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { Size } from "../../base/logicalPixels.ts";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";

/** The space that views have, in the pixels in which they are laid out: a larger interface leaves less. */
export class LogicalScreen extends ChangeNotifier {
  private current: Size;

  constructor(size: Size) {
    super();
    this.current = size;
  }

  get size(): Size {
    return this.current;
  }

  set size(next: Size) {
    if (shallowEqual(next, this.current)) return;
    this.current = next;
    this.notifyListeners();
  }
}

export const LogicalScreenContext = createContext<LogicalScreen | null>(null);

/**
 * Reads the space of the program's window. Select what matters (`({ width }) => width >= 600`): the view then
 * redraws only when that changes, not with every pixel.
 */
export function useLogicalSize<T = Size>(select: (size: Size) => T = (size) => size as T): T {
  const screen = useContext(LogicalScreenContext);
  if (!screen) throw new Error("Only views inside the scaled root have a logical size");
  return useSelector(screen, ({ size }) => select(size), shallowEqual);
}
