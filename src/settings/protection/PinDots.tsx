import styles from "./PinDots.module.css";

const circles = 4;
const mostShown = 8;

/** How many digits were typed; from the fifth on they are small. */
export function PinDots({ count }: { count: number }) {
  return (
    <div className={styles.dots} aria-hidden>
      {Array.from({ length: circles }, (_, index) => (
        <span key={index} className={styles.circle} data-filled={index < count || undefined} />
      ))}
      {count > circles && (
        <span className={styles.more}>{"·".repeat(Math.min(count, mostShown) - circles)}</span>
      )}
    </div>
  );
}
