import type { AriaAttributes, CSSProperties, ReactNode, Ref } from "react";
import { classNames } from "../../base/classNames.ts";
import styles from "./Pressable.module.css";
import { type PressActions, usePressGestures } from "./usePressGestures.ts";

export interface PressableProps extends PressActions, AriaAttributes {
  children?: ReactNode;
  /** What it does, for screen readers, where its content doesn't say so. */
  label?: string;
  /** Shown when the pointer rests on it. */
  tooltip?: string;
  disabled?: boolean;
  /** Makes it the one that the Enter key presses in its form. */
  type?: "submit";
  autoFocus?: boolean;
  tabIndex?: number;
  role?: string;
  className?: string;
  style?: CSSProperties;
  ref?: Ref<HTMLButtonElement>;
}

/** The bare tap target under all others: no look of its own, but a visible focus and every way to press it. */
export function Pressable(props: PressableProps) {
  const { children, label, tooltip, className, onTap, onSecondaryTap, onLongPress, ...rest } = props;
  const gestures = usePressGestures({ onTap, onSecondaryTap, onLongPress });
  return (
    <button
      type="button"
      className={classNames(styles.pressable, className)}
      aria-label={label}
      title={tooltip}
      // Else a screen reader reads the tooltip after the same name.
      aria-description={tooltip && label?.includes(tooltip) ? "" : undefined}
      {...rest}
      {...gestures}
    >
      {children}
    </button>
  );
}
