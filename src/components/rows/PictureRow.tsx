import type { ReactNode } from "react";
import styles from "./PictureRow.module.css";
import { TapTarget } from "./TapTarget.tsx";

interface PictureRowProps {
  padding?: string;
  onTap: () => void;
  /** Side by side: a picture, and then `RowTexts`. */
  children: ReactNode;
}

/** A person or chat to open or choose. */
export function PictureRow({ padding = "0 16px", onTap, children }: PictureRowProps) {
  return (
    <TapTarget onTap={onTap}>
      <div className={styles.row} style={{ padding }}>
        {children}
      </div>
    </TapTarget>
  );
}
