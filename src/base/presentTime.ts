let ask = () => Date.now();

/** Milliseconds since 1970, for what is told or kept as a date: the machine's own clock may be wrong by days. */
export function presentTime(): number {
  return ask();
}

/** From now on, this is asked instead of the machine's clock. */
export function trustClock(milliseconds: () => number): void {
  ask = milliseconds;
}
