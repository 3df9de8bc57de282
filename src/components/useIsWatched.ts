import type { RefObject } from "react";
import { useFollowed } from "../base/useFollowed.ts";
import { lifecycleState, listenToLifecycle } from "../platform/AppLifecycle.ts";
import { useIsInSight } from "./useIsInSight.ts";

const isAtWindow = () => lifecycleState() === "resumed";

/** Whether the user has the element before them: it is in sight, and they are at this window. */
export function useIsWatched(element: RefObject<Element | null>): boolean {
  const isInSight = useIsInSight(element);
  return useFollowed(listenToLifecycle, isAtWindow) && isInSight;
}
