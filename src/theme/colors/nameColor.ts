import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import type { Brightness } from "./AppColors.ts";
import { type Argb, cssColor, rgb } from "./argb.ts";
import { easilyRead } from "./contrast.ts";
import { wallpaperGrounds } from "./grounds.ts";

/** The colours that a user may choose, in the order of their ids. */
export const accentColors: readonly { readonly color: Argb; readonly name: TextKey }[] = [
  { color: rgb(0xcc5049), name: "colorRed" },
  { color: rgb(0xd67722), name: "colorOrange" },
  { color: rgb(0x955cdb), name: "colorPurple" },
  { color: rgb(0x40a920), name: "colorGreen" },
  { color: rgb(0x309eba), name: "colorTurquoise" },
  { color: rgb(0x368ad1), name: "colorBlue" },
  { color: rgb(0xc7508b), name: "colorPink" },
];

/** For the style sheet, since the shades differ between light and dark. Names stand on the wallpaper itself, too. */
export function nameColorProperties(brightness: Brightness): string[] {
  return accentColors.map(
    ({ color }, id) => `  --name-${id}: ${cssColor(easilyRead(color, wallpaperGrounds[brightness]))};`,
  );
}

/** The colour in which a user's name stands, by the accent colour that the user chose. */
export function nameColor(accentColorId: number): string {
  return accentColors[accentColorId] === undefined ? "var(--brand)" : `var(--name-${accentColorId})`;
}
