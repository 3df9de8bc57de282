import { useEffect, useState } from "react";

/** Longer than somebody needs to see that something came, and to hold back a click. */
const noticingMs = 500;

/**
 * For what comes up by itself and acts at once: false until the user can have seen it, who may be about to press what was
 * there before. It should be `inert` until then. Another `what` is something new.
 */
export function useNoticed(what: unknown): boolean {
  const [noticed, setNoticed] = useState<unknown>(nothing);
  useEffect(() => {
    const timer = setTimeout(() => setNoticed(() => what), noticingMs);
    return () => clearTimeout(timer);
  }, [what]);
  return noticed === what;
}

const nothing = Symbol();
