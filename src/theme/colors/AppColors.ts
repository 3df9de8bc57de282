/*
 * Holds each colour role as a pair for light and dark and builds one finished table for each
 * brightness. On the way, the roles meant for text are moved to a shade that can be read on the
 * glass grounds, while the others stay as written. The tables are computed once, when the module
 * loads, and lerp mixes two of them role by role for a state in between.
 */
import { type Argb, lerpColor, rgb } from "./argb.ts";
import { easilyRead } from "./contrast.ts";
import { glassTint, grounds } from "./grounds.ts";

/**
 * The colour roles of the program, light and dark. Style sheets use them as custom properties:
 * `cardBackground` is `--color-card-background`. Code needs these tables only where no style sheet reaches.
 */
const palette = {
  background: [rgb(0xf2f2f7), rgb(0x000000)],
  elevatedSurface: [rgb(0xffffff, 0.55), rgb(0x2c2c2e, 0.72)],
  listHeaderBackground: [rgb(0xffffff, 0.72), rgb(0x1c1c1e, 0.72)],
  cardBackground: [rgb(0xffffff, 0.72), rgb(0x2c2c2e, 0.72)],
  headerBackground: [rgb(0xffffff, 0.55), rgb(0x1c1c1e, 0.55)],
  groupedBackground: [rgb(0xe8e8ed), rgb(0x000000)],
  clearFill: [rgb(0x000000, 0), rgb(0x000000, 0)],
  controlFill: [rgb(0xffffff, 0.45), rgb(0x3a3a3c, 0.55)],
  bottomBarBackground: [rgb(0xffffff, 0.55), rgb(0x1c1c1e, 0.55)],
  bannerBackground: [rgb(0xffffff, 0.72), rgb(0x2c2c2e, 0.78)],
  incomingBubble: [rgb(0xffffff, 0.72), rgb(0x3a3a3c, 0.78)],
  incomingBubbleText: [rgb(0x000000), rgb(0xffffff)],
  label: [rgb(0x000000), rgb(0xffffff)],
  secondaryLabel: [rgb(0x636366), rgb(0x98989d)],
  secondaryLabelOnWallpaper: [rgb(0x505053), rgb(0xe0e0e2)],
  tertiaryLabel: [rgb(0x8e8e93), rgb(0x636366)],
  /** Behind white text that isn't to catch the eye. */
  mutedFill: [rgb(0x8e8e93), rgb(0x636366)],
  /** Of a word that warns. */
  tagRed: [rgb(0xff3b30), rgb(0xff3b30)],
  separator: [rgb(0xc6c6c8, 0.55), rgb(0x545458, 0.55)],
  link: [rgb(0x007aff), rgb(0x0a84ff)],
  pressedTint: [rgb(0x000000, 0.06), rgb(0xffffff, 0.06)],
  hoverTint: [rgb(0x000000, 0.1), rgb(0xffffff, 0.1)],
  selectedTint: [rgb(0x007aff, 0.14), rgb(0x0a84ff, 0.22)],
  scrim: [rgb(0x000000, 0.28), rgb(0x000000, 0.45)],
  shadow: [rgb(0x000000, 0.12), rgb(0x000000, 0.45)],
  glassTint: [glassTint.light, glassTint.dark],
  glassTintThick: [rgb(0xffffff, 0.62), rgb(0x2c2c2e, 0.58)],
  glassBorder: [rgb(0xffffff, 0.65), rgb(0xffffff, 0.22)],
  glassHighlight: [rgb(0xffffff, 0.48), rgb(0xffffff, 0.18)],
  accentGlass: [rgb(0x007aff, 0.78), rgb(0x0a84ff, 0.72)],
  outgoingBubbleBorder: [rgb(0xffffff, 0.4), rgb(0xffffff, 0.28)],
} as const satisfies Record<string, readonly [light: Argb, dark: Argb]>;

type ColorRole = keyof typeof palette;
export type Brightness = "light" | "dark";
type ColorTable = Readonly<Record<ColorRole, Argb>>;

/** Text in these can be read on glass over every wallpaper. */
const textRoles: ReadonlySet<ColorRole> = new Set(["secondaryLabel", "tertiaryLabel", "link", "tagRed"]);

/**
 * mutedFill and tertiaryLabel start from the same pairs, but only tertiaryLabel is a text role and
 * may be shifted. Its light value 0x8e8e93 has a contrast of about 3.3 even to pure white, short
 * of the 4.5 that easilyRead aims for.
 */
function colorOf(role: ColorRole, brightness: Brightness): Argb {
  const color = palette[role][brightness === "light" ? 0 : 1];
  return textRoles.has(role) ? easilyRead(color, grounds[brightness]) : color;
}

/**
 * Walks the palette itself, so a role added there turns up in both tables and in lerp. The cast
 * restores the key type that Object.fromEntries loses.
 */
function table(pick: (role: ColorRole) => Argb): ColorTable {
  const roles = Object.keys(palette) as ColorRole[];
  return Object.fromEntries(roles.map((role) => [role, pick(role)])) as Record<ColorRole, Argb>;
}

/**
 * Built on loading, so palette, textRoles and the imported grounds must be ready by then.
 * grounds.ts takes only a type from here, which keeps that import from becoming a cycle at run
 * time.
 */
export const AppColors = {
  light: table((role) => colorOf(role, "light")),
  dark: table((role) => colorOf(role, "dark")),
  // Opacity is mixed too: halfway, the alpha of scrim goes from 71 and 115 to 93. The results
  // aren't tested for contrast again.
  lerp(from: ColorTable, to: ColorTable, t: number): ColorTable {
    return table((role) => lerpColor(from[role], to[role], t));
  },
};
