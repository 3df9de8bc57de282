import type { ReactNode } from "react";
import styles from "./SpokenText.module.css";

/** Tells screen readers what others see happen; it is read whole whenever it changes. */
export function SpokenText({ children }: { children?: ReactNode }) {
  return (
    <div className={styles.spoken} role="status">
      {children}
    </div>
  );
}
