import { useLayoutEffect } from "react";
import { pressPause } from "./pressPause.ts";

/** For a layer over others, which may come or go by itself: nobody presses what they haven't seen. */
export function useLayerChange(isThere: boolean, isAwaited?: boolean): void {
  useLayoutEffect(() => {
    if (!isThere) return;
    pressPause.begin(isAwaited);
    return () => pressPause.begin();
  }, [isThere]);
}
