export const swipeActionWidth = 80;

/** Past either end the row follows the finger only partly. `width` is that of all actions. */
export function rubberBand(offset: number, width: number): number {
  if (offset > 0) return offset * 0.28;
  return offset < -width ? -width - (-offset - width) * 0.28 : offset;
}

/** Whether a row that is let go stays open; the velocity is in pixels a second, negative to the left. */
export function staysOpen(offset: number, velocity: number, width: number): boolean {
  return velocity < -520 || (velocity <= 360 && offset < -0.38 * width);
}
