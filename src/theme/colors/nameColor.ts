const colors = ["#cc5049", "#d67722", "#955cdb", "#40a920", "#309eba", "#368ad1", "#c7508b"];

/** The colour in which a user's name stands, by the accent colour that the user chose. */
export function nameColor(accentColorId: number): string {
  return colors[accentColorId] ?? "var(--brand)";
}
