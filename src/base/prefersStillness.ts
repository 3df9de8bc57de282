/** Whether the user asked the system for less motion; the result tells of changes too. */
export function prefersStillness(): MediaQueryList {
  return matchMedia("(prefers-reduced-motion: reduce)");
}
