import { useEffect, useRef } from "react";
import { ProgressRing } from "../controls/ProgressRing.tsx";
import { LoadFailure } from "../labels/LoadFailure.tsx";
import styles from "./MoreOnSight.module.css";

interface MoreOnSightProps {
  state: "idle" | "loading" | "failed" | "complete";
  /** Why the last page failed. */
  error: unknown;
  /** Another value after each page: when the end is still in sight then, the next one is asked for. */
  loaded: unknown;
  onSight: () => void;
}

/** Stands where a list goes on, and asks for the next page when it comes near. */
export function MoreOnSight({ state, error, loaded, onSight }: MoreOnSightProps) {
  const end = useRef<HTMLDivElement>(null);
  const latest = useRef(onSight);
  latest.current = onSight;
  const isIdle = state === "idle";
  useEffect(() => {
    if (!isIdle) return;
    const watch = new IntersectionObserver(([entry]) => entry?.isIntersecting && latest.current(), {
      root: scrollerOf(end.current!),
      rootMargin: "400px",
    });
    watch.observe(end.current!);
    return () => watch.disconnect();
  }, [isIdle, loaded]);
  if (state === "complete") return null;
  return (
    <div ref={end} className={styles.more}>
      {state === "failed" ? <LoadFailure error={error} onRetry={onSight} /> : <ProgressRing />}
    </div>
  );
}

function scrollerOf(element: Element): Element | null {
  let around = element.parentElement;
  while (around && !/auto|scroll/.test(getComputedStyle(around).overflowY)) around = around.parentElement;
  return around;
}
