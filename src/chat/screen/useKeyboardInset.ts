import { useEffect, useState } from "react";

/** How much of the window's lower edge the on-screen keyboard covers, in window pixels. */
export function useKeyboardInset(onChange: (grew: boolean) => void): number {
  const [inset, setInset] = useState(0);
  useEffect(() => {
    const viewport = window.visualViewport;
    if (!viewport) return;
    const update = () => {
      // A page that is zoomed by hand sees less of itself, too.
      const covered = viewport.scale > 1 ? 0 : window.innerHeight - viewport.height - viewport.offsetTop;
      if (Math.abs(covered - inset) < 0.5) return;
      setInset(covered);
      onChange(covered > inset);
    };
    viewport.addEventListener("resize", update);
    return () => viewport.removeEventListener("resize", update);
  }, [inset, onChange]);
  return inset;
}
