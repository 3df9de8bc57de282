import { AppIcon, type AppIconName } from "../icons/AppIcon.tsx";

/** Where the lines between rows with a glyph begin. */
export const glyphInset = 50;

/** The sign before a row's title, where it has no badge. */
export function RowGlyph({ icon }: { icon: AppIconName }) {
  return <AppIcon icon={icon} size={22} color="var(--brand)" />;
}
