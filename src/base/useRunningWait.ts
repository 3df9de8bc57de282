import { useEffect, useReducer } from "react";
import { startWait } from "./passedTime.ts";

const stepSeconds = 10;

/**
 * Draws the view anew while it says how long something still takes, and when that is over. Not every second: screen readers
 * would never be silent.
 */
export function useRunningWait(secondsLeft: number): void {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    if (secondsLeft <= 0) return;
    const wait = startWait(Math.min(secondsLeft, stepSeconds) * 1000, redraw);
    return () => wait.dispose();
  });
}
