import type { Brightness } from "../colors/AppColors.ts";
import { cssColor, withOpacity } from "../colors/argb.ts";
import type { ChatWallpaper } from "./ChatWallpapers.ts";

interface Orb {
  readonly x: number;
  readonly y: number;
  readonly radius: number;
}

/** Where the lights are: always the same positions for the same size. */
export function orbsFor(count: number, width: number, height: number): Orb[] {
  const next = randomSequence(42);
  return Array.from({ length: count }, () => ({
    x: width * (0.15 + 0.7 * next()),
    y: height * (0.1 + 0.8 * next()),
    radius: Math.min(width, height) * (0.28 + 0.22 * next()),
  }));
}

export function paintWallpaper(
  context: CanvasRenderingContext2D,
  width: number,
  height: number,
  wallpaper: ChatWallpaper,
  brightness: Brightness,
): void {
  const { gradient, orbs } = wallpaper[brightness];
  const [[x0, y0], [x1, y1]] = [wallpaper.from, wallpaper.to];
  const base = context.createLinearGradient(x0 * width, y0 * height, x1 * width, y1 * height);
  gradient.forEach((color, i) => {
    base.addColorStop(wallpaper.stops[i]!, cssColor(color));
  });
  context.fillStyle = base;
  context.fillRect(0, 0, width, height);

  orbsFor(orbs.length, width, height).forEach(({ x, y, radius }, i) => {
    const light = context.createRadialGradient(x, y, 0, x, y, radius);
    light.addColorStop(0, cssColor(orbs[i]!));
    light.addColorStop(1, cssColor(withOpacity(orbs[i]!, 0)));
    context.fillStyle = light;
    context.beginPath();
    context.arc(x, y, radius, 0, 2 * Math.PI);
    context.fill();
  });
}

/** Numbers from 0 up to 1, the same for the same seed: a 32-bit counter, well stirred. */
function randomSequence(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x9e3779b9) | 0;
    let mixed = Math.imul(state ^ (state >>> 16), 0x21f0aaad);
    mixed = Math.imul(mixed ^ (mixed >>> 15), 0x735a2d97);
    return ((mixed ^ (mixed >>> 15)) >>> 0) / 2 ** 32;
  };
}
