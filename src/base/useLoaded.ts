import { useCallback, useEffect, useRef, useState } from "react";
import { LatestRun } from "./LatestRun.ts";

interface Loaded<T> {
  /** What came last; it stays while it is loaded anew. */
  readonly value?: T;
  readonly isLoading: boolean;
  /** The latest attempt failed. */
  readonly hasFailed: boolean;
  /** Why it failed. */
  readonly error?: unknown;
  readonly reload: () => Promise<void>;
}

/** Loads something for as long as a view is shown. Only the latest attempt counts. */
export function useLoaded<T>(load: () => Promise<T>): Loaded<T> {
  const [state, setState] = useState<Omit<Loaded<T>, "reload">>({ isLoading: true, hasFailed: false });
  const latest = useRef(load);
  latest.current = load;
  const [loading] = useState(() => new LatestRun());
  const reload = useCallback(async () => {
    const isLatest = loading.next();
    setState((old) => ({ ...old, isLoading: true }));
    try {
      const value = await latest.current();
      if (isLatest()) setState({ value, isLoading: false, hasFailed: false });
    } catch (error) {
      if (isLatest()) setState((old) => ({ ...old, isLoading: false, hasFailed: true, error }));
    }
  }, [loading]);
  useEffect(() => {
    void reload();
    return () => loading.cancel();
  }, [reload, loading]);
  return { ...state, reload };
}
