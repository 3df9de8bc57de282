import type { Brightness } from "./AppColors.ts";
import { type Argb, cssColor, rgb } from "./argb.ts";
import { easilyRead } from "./contrast.ts";
import { wallpaperGrounds } from "./grounds.ts";

const colors: readonly Argb[] = [0xcc5049, 0xd67722, 0x955cdb, 0x40a920, 0x309eba, 0x368ad1, 0xc7508b].map(
  (value) => rgb(value),
);

/** For the style sheet, since the shades differ between light and dark. Names stand on the wallpaper itself, too. */
export function nameColorProperties(brightness: Brightness): string[] {
  return colors.map(
    (color, id) => `  --name-${id}: ${cssColor(easilyRead(color, wallpaperGrounds[brightness]))};`,
  );
}

/** The colour in which a user's name stands, by the accent colour that the user chose. */
export function nameColor(accentColorId: number): string {
  return colors[accentColorId] === undefined ? "var(--brand)" : `var(--name-${accentColorId})`;
}

/** The colours that a user may choose, in the order of their ids. */
export const accentColors: readonly string[] = colors.map(cssColor);
