import { classNames } from "../../base/classNames.ts";
import styles from "./ProgressRing.module.css";

interface ProgressRingProps {
  /** From 0 to 1; the ring spins when absent. */
  fraction?: number;
  size?: number;
  stroke?: number;
  color?: string;
  trackColor?: string;
  label?: string;
}

/** A round progress indicator. */
export function ProgressRing(props: ProgressRingProps) {
  const {
    fraction,
    size = 20,
    stroke = 2,
    color = "var(--brand)",
    trackColor = "transparent",
    label,
  } = props;
  const radius = (size - stroke) / 2;
  const length = 2 * Math.PI * radius;
  const isSpinning = fraction === undefined;
  const circle = { cx: size / 2, cy: size / 2, r: radius, strokeWidth: stroke };
  return (
    <svg
      className={classNames(styles.ring, isSpinning && styles.spinning)}
      width={size}
      height={size}
      role="progressbar"
      aria-label={label}
      aria-valuenow={isSpinning ? undefined : Math.round(fraction * 100)}
      data-essential-motion
    >
      <circle {...circle} stroke={trackColor} />
      <circle
        {...circle}
        className={styles.arc}
        stroke={color}
        strokeLinecap="round"
        strokeDasharray={length}
        strokeDashoffset={length * (1 - (fraction ?? 0.25))}
      />
    </svg>
  );
}
