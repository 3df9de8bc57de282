/** Says that something is unread, without a count. */
export function RedDot({ muted = false }: { muted?: boolean }) {
  const background = muted ? "var(--color-muted-fill)" : "var(--unread-badge)";
  return (
    <span
      style={{ display: "block", flex: "none", width: 11, height: 11, borderRadius: "50%", background }}
    />
  );
}
