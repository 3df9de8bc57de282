/**
 * The program is drawn scaled as a whole, so what the browser tells in window pixels (pointer events,
 * `getBoundingClientRect`) differs from the pixels in which views are laid out. These turn the first into the second.
 */
export interface Point {
  readonly x: number;
  readonly y: number;
}

export interface Size {
  readonly width: number;
  readonly height: number;
}

export interface Rect extends Point, Size {}

/** How many window pixels one layout pixel of the element takes. */
export function scaleOf(element: HTMLElement): number {
  return element.getBoundingClientRect().width / element.offsetWidth || 1;
}

/** A position in the window as a position inside the element. */
export function pointInside(element: HTMLElement, clientX: number, clientY: number): Point {
  const box = element.getBoundingClientRect();
  const scale = scaleOf(element);
  return { x: (clientX - box.left) / scale, y: (clientY - box.top) / scale };
}

/** Where another element lies inside this one. */
export function rectInside(element: HTMLElement, other: Element): Rect {
  const box = other.getBoundingClientRect();
  const scale = scaleOf(element);
  return {
    ...pointInside(element, box.left, box.top),
    width: box.width / scale,
    height: box.height / scale,
  };
}
