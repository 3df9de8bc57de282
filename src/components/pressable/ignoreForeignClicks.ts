import type { MouseEvent } from "react";
import { clicksBeganIn } from "./beganIn.ts";

/**
 * For the click capture of what opens or shows up under the pointer: the press that brought it, or the second click of
 * a double click, chose nothing in it.
 */
export function ignoreForeignClicks(event: MouseEvent): void {
  if (clicksBeganIn(event.currentTarget)) return;
  event.preventDefault();
  event.stopPropagation();
}
