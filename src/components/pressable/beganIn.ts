/** Everything around the point where the pointer went down last; null when a click came without one. */
let press: readonly EventTarget[] | null = null;
/** The same for the first click of a double click. */
let first: readonly EventTarget[] | null = null;
let clicked: readonly EventTarget[] | null = null;

/** Everything around the element that had the keyboard when the last key went down. */
let keyPress: readonly EventTarget[] | null = null;

globalThis.window?.addEventListener(
  "keydown",
  (event) => {
    if (!event.repeat) keyPress = event.composedPath();
  },
  true,
);

globalThis.window?.addEventListener(
  "pointerdown",
  (event) => {
    press = event.composedPath();
  },
  true,
);

globalThis.window?.addEventListener(
  "click",
  (event) => {
    // A key or a screen reader clicks without a pointer.
    clicked = event.detail === 0 ? null : press;
    press = null;
    if (event.detail <= 1) first = clicked;
  },
  true,
);

/**
 * For whoever is told of a click: whether it was pressed there too. A layer that opens under the pointer gets the
 * end of the press that opened it.
 */
export function pressBeganIn(element: Element): boolean {
  return clicked?.includes(element) ?? true;
}

/** The same, and the second click of a double click belongs to where the first one was. */
export function clicksBeganIn(element: Element): boolean {
  return pressBeganIn(element) && (first?.includes(element) ?? true);
}

/** For whoever is told of a key that repeats itself: whether it went down there too. */
export function keyBeganIn(element: Element): boolean {
  return keyPress?.includes(element) ?? true;
}
