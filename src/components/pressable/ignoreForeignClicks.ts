import type { KeyboardEvent, MouseEvent } from "react";
import { clicksBeganIn, keyBeganIn } from "./beganIn.ts";

/**
 * For the click capture of what opens or shows up under the pointer: the press that brought it, or the second click of
 * a double click, chose nothing in it.
 */
export function ignoreForeignClicks(event: MouseEvent): void {
  if (clicksBeganIn(event.currentTarget)) return;
  event.preventDefault();
  event.stopPropagation();
}

/** The same for the keyboard: the Enter that opened a layer answers nothing in it while it is still held down. */
export function ignoreForeignEnter(event: KeyboardEvent): void {
  if (event.key !== "Enter" || !event.repeat || keyBeganIn(event.currentTarget)) return;
  event.preventDefault();
  event.stopPropagation();
}
