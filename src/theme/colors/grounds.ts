import type { Brightness } from "./AppColors.ts";
import { type Argb, rgb } from "./argb.ts";

/** What text stands on: the darkest of the light surfaces, with the wallpaper behind them, and the lightest dark one. */
export const grounds: Readonly<Record<Brightness, Argb>> = {
  light: rgb(0xe8e8ed),
  dark: rgb(0x2c2c2e),
};

export const white = rgb(0xffffff);
