import { type RefObject, useEffect, useRef } from "react";

/** Whether the view is still there, for what comes back to it after a while. */
export function useIsShown(): Readonly<RefObject<boolean>> {
  const isShown = useRef(true);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  return isShown;
}
