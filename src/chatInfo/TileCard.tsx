import { type ReactNode, useState } from "react";
import { useLength } from "../base/useLength.ts";
import { IconGrid } from "../components/IconGrid.tsx";
import { SettingsCard } from "../components/settings/SettingsCard.tsx";
import styles from "./TileCard.module.css";

interface TileCardProps {
  header: ReactNode;
  /** Gets the number of tiles that stand beside each other. */
  children: (columns: number) => ReactNode;
  footer?: ReactNode;
}

/** A card with a line of text above a grid. */
export function TileCard({ header, children, footer }: TileCardProps) {
  const [grid, setGrid] = useState<HTMLElement | null>(null);
  const columns = Math.min(12, Math.max(5, Math.floor(useLength(grid, "clientWidth") / 70)));
  return (
    <SettingsCard>
      {header}
      <div className={styles.frame}>
        <div ref={setGrid}>
          <IconGrid columns={columns}>{children(columns)}</IconGrid>
        </div>
      </div>
      {footer}
    </SettingsCard>
  );
}
