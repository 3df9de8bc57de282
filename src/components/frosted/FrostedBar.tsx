import type { CSSProperties, ReactNode } from "react";
import { classNames } from "../../base/classNames.ts";
import styles from "./FrostedBar.module.css";

interface FrostedBarProps {
  children?: ReactNode;
  className?: string;
  /** A border, for instance, on the sides that need one. */
  style?: CSSProperties;
}

/** Frosted glass over the whole width: headers and toolbars. */
export function FrostedBar({ children, className, style }: FrostedBarProps) {
  return (
    <div className={classNames(styles.bar, className)} style={style}>
      {children}
    </div>
  );
}
