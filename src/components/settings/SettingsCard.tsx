import type { ReactNode } from "react";
import { FrostedSurface } from "../frosted/FrostedSurface.tsx";
import styles from "./SettingsCard.module.css";

/** Rows, with an `InsetDivider` between them. */
export function SettingsCard({ children }: { children: ReactNode }) {
  return (
    <FrostedSurface className={styles.card} blur="regular" cornerRadius={22} border shadow>
      {children}
    </FrostedSurface>
  );
}
