import { ChatWallpapers } from "../wallpaper/ChatWallpapers.ts";
import type { Brightness } from "./AppColors.ts";
import { type Argb, rgb } from "./argb.ts";
import { contrast, over } from "./contrast.ts";

export const white = rgb(0xffffff);
const black = rgb(0);

/** The thinnest glass that text stands on. */
export const glassTint: Readonly<Record<Brightness, Argb>> = {
  light: rgb(0xffffff, 0.42),
  dark: rgb(0x1c1c1e, 0.42),
};

/** Where text is hardest to read: the darkest spot of all light wallpapers, and the lightest of the dark ones. */
export const wallpaperGrounds: Readonly<Record<Brightness, Argb>> = {
  light: farthestFrom(white, "light"),
  dark: farthestFrom(black, "dark"),
};

/** The same spots behind glass: what text stands on. */
export const grounds: Readonly<Record<Brightness, Argb>> = {
  light: over(glassTint.light, wallpaperGrounds.light),
  dark: over(glassTint.dark, wallpaperGrounds.dark),
};

function farthestFrom(color: Argb, brightness: Brightness): Argb {
  const spots = ChatWallpapers.all.flatMap((wallpaper) => {
    const { gradient, orbs } = wallpaper[brightness];
    return gradient.flatMap((ground) => [ground, ...orbs.map((orb) => over(orb, ground))]);
  });
  return spots.reduce((worst, spot) => (contrast(spot, color) > contrast(worst, color) ? spot : worst));
}
