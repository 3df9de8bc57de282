import { useEffect, useState } from "react";

/** Whoever set out half a second ago has pressed by then; all others can have seen what came. */
export const noticingMs = 600;

/**
 * For what comes up by itself and acts at once: false until the user can have seen it, who may be about to press what was
 * there before. It should be `inert` until then. Another `what` is something new; with `isOld` the first one isn't.
 */
export function useNoticed(what: unknown, isOld = false): boolean {
  const [noticed, setNoticed] = useState<unknown>(isOld ? what : nothing);
  useEffect(() => {
    const timer = setTimeout(() => setNoticed(() => what), noticingMs);
    return () => clearTimeout(timer);
  }, [what]);
  return noticed === what;
}

const nothing = Symbol();
