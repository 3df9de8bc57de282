import { useEffect, useEffectEvent } from "react";

/**
 * A chat that is chosen in the list beside it gets the keyboard as a whole. When it was open already, nothing else tells
 * its field. `isOurs` says whether the field lies in there.
 */
export function useChosenAgain(isOurs: (pane: Element) => boolean, focus: () => void): void {
  const goOn = useEffectEvent((pane: Element) => {
    if (document.activeElement === pane && isOurs(pane)) focus();
  });
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const onFocus = ({ target }: FocusEvent) => {
      clearTimeout(timer);
      // Another chat has taken this one's place by then.
      if (target instanceof Element && target.matches("main")) timer = setTimeout(() => goOn(target));
    };
    document.addEventListener("focusin", onFocus);
    return () => {
      clearTimeout(timer);
      document.removeEventListener("focusin", onFocus);
    };
  }, []);
}
