/*
 * Frames a group of samples: a caption heading with whatever children it is given below it.
 */
import type { ReactNode } from "react";
import text from "../../theme/text.module.css";
import styles from "./Gallery.module.css";

export function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className={styles.section}>
      <h2 className={text.caption}>{title}</h2>
      {children}
    </section>
  );
}
