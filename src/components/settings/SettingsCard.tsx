import type { ReactNode } from "react";
import { FrostedSurface } from "../frosted/FrostedSurface.tsx";
import styles from "./SettingsCard.module.css";

interface SettingsCardProps {
  /** Rows, with an `InsetDivider` between them. */
  children: ReactNode;
  /** Room around the card. */
  outerPadding?: number | string;
}

export function SettingsCard({ children, outerPadding }: SettingsCardProps) {
  return (
    <FrostedSurface
      className={styles.card}
      blur="regular"
      cornerRadius={22}
      border
      shadow
      style={{ margin: outerPadding }}
    >
      {children}
    </FrostedSurface>
  );
}
