/*
 * Turns a text into one SVG path with a unit square for each dark module, which the view box
 * scales to `size`.
 */
import { useMemo } from "react";
import { encode } from "uqr";

/** A text as a QR code, black on whatever lies behind. */
export function QrCode({ content, size, label }: { content: string; size: number; label: string }) {
  const code = useMemo(() => encode(content, { ecc: "M", border: 0 }), [content]);
  // A dark module at column 5 of row 2 becomes "M5 2h1v1h-1z".
  const path = useMemo(
    () =>
      code.data.flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : ""))).join(""),
    [code],
  );
  return (
    <svg
      role="img"
      aria-label={label}
      width={size}
      height={size}
      viewBox={`0 0 ${code.size} ${code.size}`}
      shapeRendering="crispEdges"
    >
      <path d={path} />
    </svg>
  );
}
