import styles from "./ChatRowSkeleton.module.css";

/** Holds the place of a chat that is still on its way. */
export function ChatRowSkeleton() {
  return (
    <div className={styles.row} aria-hidden>
      <span className={styles.avatar} />
      <span className={styles.texts}>
        <PlaceholderBar width="34%" height={16} />
        <PlaceholderBar width="68%" height={13} />
      </span>
      <PlaceholderBar width={44} height={12} />
    </div>
  );
}

function PlaceholderBar({ width, height }: { width: number | string; height: number }) {
  return <span className={styles.bar} style={{ width, height }} />;
}
