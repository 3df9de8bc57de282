/**
 * Writes the word Zelk as text that grows with --font-scale: size 26 at scale 1.5 gives 39px.
 */
interface ZelkWordmarkProps {
  color?: string;
  size?: number;
}

export function ZelkWordmark({ color = "var(--color-label)", size = 26 }: ZelkWordmarkProps) {
  return (
    <span
      style={{
        color,
        fontSize: `calc(${size}px * var(--font-scale, 1))`,
        fontWeight: 600,
        letterSpacing: -0.6,
        lineHeight: 1.2,
      }}
    >
      Zelk
    </span>
  );
}
