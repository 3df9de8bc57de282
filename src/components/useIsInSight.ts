import { type RefObject, useEffect, useState } from "react";
import { lifecycleState, listenToLifecycle } from "../platform/AppLifecycle.ts";
import { watchOnScreen } from "./watchOnScreen.ts";

/** Whether somebody can see the element: the window is shown, and nothing lies over it. */
export function useIsWatched(element: RefObject<Element | null>): boolean {
  const [isOnScreen, setOnScreen] = useState(false);
  const [isWindowShown, setWindowShown] = useState(lifecycleState() !== "paused");
  useEffect(() => {
    const screen = watchOnScreen(element.current!, setOnScreen);
    const lifecycle = listenToLifecycle((state) => setWindowShown(state !== "paused"));
    return () => {
      screen.dispose();
      lifecycle.dispose();
    };
  }, [element]);
  return isOnScreen && isWindowShown;
}
