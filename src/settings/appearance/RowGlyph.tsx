import { AppIcon, type AppIconName } from "../../components/icons/AppIcon.tsx";

/** Where the lines between rows with a glyph begin. */
export const glyphInset = 48;

/** The sign before the title of a setting of the look. */
export function RowGlyph({ icon }: { icon: AppIconName }) {
  return <AppIcon icon={icon} size={20} color="var(--brand)" />;
}
