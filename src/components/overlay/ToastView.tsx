import { useEffect, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import text from "../../theme/text.module.css";
import { FrostedSurface } from "../frosted/FrostedSurface.tsx";
import { useIsWatched } from "../useIsWatched.ts";
import styles from "./ToastView.module.css";

/** As long as the movement in the style sheet. */
const slideMs = 220;
/** What is short is read at a glance; for the rest each character takes its time. */
const shownMs = (text: string) => 1400 + 50 * Math.max(0, text.length - 20);

/** It stays until its user has had the time to read it. */
export function ToastView({ text: message, onGone }: { text: string; onGone: () => void }) {
  const [isLeaving, setLeaving] = useState(false);
  const frame = useRef<HTMLDivElement>(null);
  const isWatched = useIsWatched(frame);
  useEffect(() => {
    if (!isWatched) return;
    setLeaving(false);
    const leave = setTimeout(() => setLeaving(true), slideMs + shownMs(message));
    const end = setTimeout(onGone, slideMs + shownMs(message) + slideMs);
    return () => {
      clearTimeout(leave);
      clearTimeout(end);
    };
  }, [isWatched]);
  return (
    <div ref={frame} className={classNames(styles.frame, isLeaving && styles.leaving)}>
      <FrostedSurface
        blur="thick"
        cornerRadius={24}
        padding="11px 18px"
        border
        shadow
        className={classNames(text.callout, styles.pill)}
      >
        {message}
      </FrostedSurface>
    </div>
  );
}
