import type { ReactNode } from "react";

const gap = 8;

interface IconGridProps {
  /** Beside each other; fewer where texts are large or the room is small. */
  columns: number;
  children: ReactNode;
}

/** Tiles of equal width in rows. */
export function IconGrid({ columns, children }: IconGridProps) {
  const share = `(100% - ${columns - 1} * ${gap}px) / ${columns}`;
  return (
    <div
      style={{
        display: "grid",
        gridTemplateColumns: `repeat(auto-fill, minmax(max(56px * var(--font-scale, 1), ${share}), 1fr))`,
        gap: `14px ${gap}px`,
      }}
    >
      {children}
    </div>
  );
}
