/**
 * The hairline between two rows; it begins where their texts do. As a border, it shows on every screen and wherever it
 * lies: a box as thin would vanish between two of the screen's own pixels.
 */
export function InsetDivider({ inset = 16 }: { inset?: number }) {
  return <div aria-hidden style={{ marginLeft: inset, borderTop: "0.5px solid var(--color-separator)" }} />;
}
