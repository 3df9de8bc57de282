/** The hairline between two rows; it begins where their texts do. */
export function InsetDivider({ inset = 16 }: { inset?: number }) {
  return <div aria-hidden style={{ height: 0.5, marginLeft: inset, background: "var(--color-separator)" }} />;
}
