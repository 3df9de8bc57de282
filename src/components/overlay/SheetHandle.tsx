import styles from "./SheetHandle.module.css";

/** Shows that a sheet can be pulled down. */
export function SheetHandle() {
  return <div className={styles.handle} />;
}
