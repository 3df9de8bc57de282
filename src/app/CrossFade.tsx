/*
 * Keeps up to two layers in the page: the current view and, for a short time, the one before it. A
 * change is noticed while rendering, and an effect removes the old layer afterwards.
 */
import { type ReactNode, useEffect, useState } from "react";
import styles from "./CrossFade.module.css";

const fadeMs = 240;

interface Shown {
  readonly view: unknown;
  /**
   * Stored when the view arrives and drawn once it leaves; until then the current children are
   * used.
   */
  readonly content: ReactNode;
  readonly key: number;
}

/** Fades from one view to the next when `view` changes; other changes of the content show at once. */
export function CrossFade({ view, children }: { view: unknown; children: ReactNode }) {
  const [shown, setShown] = useState<Shown>({ view, content: children, key: 0 });
  const [leaving, setLeaving] = useState<Shown | null>(null);
  // Setting state while rendering makes React render again at once, and then the views are equal,
  // so it doesn't loop. The old layer keeps its key, say 0, and its DOM, while the new one gets 1.
  // A further change during a fade drops the oldest layer immediately.
  if (shown.view !== view) {
    setLeaving(shown);
    setShown({ view, content: children, key: shown.key + 1 });
  }
  useEffect(() => {
    if (!leaving) return;
    const timer = setTimeout(() => setLeaving(null), fadeMs);
    return () => clearTimeout(timer);
  }, [leaving]);
  const layers = [leaving, shown].filter((layer) => layer !== null);
  return layers.map((layer) => (
    <div
      key={layer.key}
      className={styles.layer}
      inert={layer === leaving}
      data-leaving={layer === leaving || undefined}
    >
      {layer === shown ? children : layer.content}
    </div>
  ));
}
