import { useCallback, useEffect, useRef, useState } from "react";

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
  const latest = useRef({ load, attempt: 0 });
  latest.current.load = load;
  const reload = useCallback(async () => {
    const attempt = ++latest.current.attempt;
    const isLatest = () => attempt === latest.current.attempt;
    setState((old) => ({ ...old, isLoading: true }));
    try {
      const value = await latest.current.load();
      if (isLatest()) setState({ value, isLoading: false, hasFailed: false });
    } catch (error) {
      if (isLatest()) setState((old) => ({ ...old, isLoading: false, hasFailed: true, error }));
    }
  }, []);
  useEffect(() => {
    void reload();
    return () => {
      latest.current.attempt += 1;
    };
  }, [reload]);
  return { ...state, reload };
}
