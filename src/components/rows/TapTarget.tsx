import type { ReactNode } from "react";
import { classNames } from "../../base/classNames.ts";
import styles from "./TapTarget.module.css";

interface TapTargetProps {
  className?: string;
  onTap: () => void;
  children: ReactNode;
}

/** The content of a row that opens something. The list around it takes the keyboard. */
export function TapTarget({ className, onTap, children }: TapTargetProps) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the list is what the keyboard and screen readers use
    // biome-ignore lint/a11y/useKeyWithClickEvents: see above
    <div className={classNames(styles.target, className)} onClick={onTap}>
      {children}
    </div>
  );
}
