import { createContext, useContext } from "react";

/**
 * The width that the transcript gives its rows, in layout pixels. Pictures take their size from it, so that a
 * row has its final height before anything has loaded.
 */
export const BubbleWidthContext = createContext(360);

export function useBubbleWidth(): number {
  return useContext(BubbleWidthContext);
}
