import type { ReactNode } from "react";

interface IconGridProps {
  columns: number;
  /** Between the rows. */
  runSpacing?: number;
  children: ReactNode;
}

/** Tiles of equal width in rows. */
export function IconGrid({ columns, runSpacing = 14, children }: IconGridProps) {
  return (
    <div
      style={{
        display: "grid",
        gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))`,
        gap: `${runSpacing}px 8px`,
      }}
    >
      {children}
    </div>
  );
}
