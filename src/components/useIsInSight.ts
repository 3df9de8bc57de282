import { type RefObject, useEffect, useState } from "react";
import { useFollowed } from "../base/useFollowed.ts";
import { lifecycleState, listenToLifecycle } from "../platform/AppLifecycle.ts";
import { watchOnScreen } from "./watchOnScreen.ts";

const isWindowShown = () => lifecycleState() !== "paused";

/**
 * Whether the element can be seen: the window is shown, and nothing lies over it. Its user may be at another window, or
 * answer the browser, which asks whether the program may have the camera.
 */
export function useIsInSight(element: RefObject<Element | null>): boolean {
  const [isOnScreen, setOnScreen] = useState(false);
  useEffect(() => {
    const screen = watchOnScreen(element.current!, setOnScreen);
    return () => screen.dispose();
  }, [element]);
  return useFollowed(listenToLifecycle, isWindowShown) && isOnScreen;
}
