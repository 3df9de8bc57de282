import type { ReactNode } from "react";
import styles from "./SpokenText.module.css";

interface SpokenTextProps {
  /** A status is read whole whenever it changes, of a log only what was added. */
  role?: "status" | "log";
  children?: ReactNode;
}

/** Tells screen readers what others see happen. */
export function SpokenText({ role = "status", children }: SpokenTextProps) {
  return (
    <div className={styles.spoken} role={role}>
      {children}
    </div>
  );
}
