import type { ReactNode } from "react";
import { classNames } from "../../base/classNames.ts";
import styles from "./ButtonRow.module.css";

/** The buttons below a question or a form, in equal parts of its width. */
export function ButtonRow({ className, children }: { className?: string; children: ReactNode }) {
  return <div className={classNames(styles.row, className)}>{children}</div>;
}
