import { cssColor, rgb } from "./argb.ts";
import { readable } from "./contrast.ts";
import { white } from "./grounds.ts";

/** A colour, written "#rrggbb", as the ground of white text. Properties of the theme are that already. */
export function fillUnderWhite(color: string): string {
  if (!color.startsWith("#")) return color;
  return cssColor(readable(rgb(Number.parseInt(color.slice(1), 16)), white));
}
