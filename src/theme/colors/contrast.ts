import { type Argb, channels, fromChannels } from "./argb.ts";

/** Below this, text is hardly read; what is changed for that reason is made to be read with ease. */
const least = 3;
const good = 4.5;
const steps = 200;

/** How much two opaque colours differ in brightness: from 1, not at all, to 21 for black and white. */
export function contrast(a: Argb, b: Argb): number {
  const [low = 0, high = 0] = [luminance(a), luminance(b)].sort((x, y) => x - y);
  return (high + 0.05) / (low + 0.05);
}

/** What is seen of a colour that lets this ground shine through. */
export function over(color: Argb, ground: Argb): Argb {
  const [alpha, ...top] = channels(color);
  const below = channels(ground).slice(1);
  const mixed = top.map((channel, i) => Math.round(below[i]! + ((channel - below[i]!) * alpha) / 255));
  return fromChannels([255, ...mixed]);
}

/**
 * The colour itself where it can be told from the other one, as text from its ground or the other way round; else the
 * nearest shade of the same hue that can be read with ease.
 */
export function readable(color: Argb, against: Argb): Argb {
  return contrast(color, against) >= least ? color : easilyRead(color, against);
}

/** The nearest shade of the same hue that can be read with ease. */
export function easilyRead(color: Argb, against: Argb): Argb {
  const goal = luminance(against) > 0.18 ? 0 : 255;
  for (let step = 0; step < steps; step++) {
    const shade = mix(color, goal, step / steps);
    if (contrast(shade, against) >= good) return shade;
  }
  return mix(color, goal, 1);
}

/** Towards black or white, in which the hue stays. */
function mix(color: Argb, goal: number, share: number): Argb {
  const rest = channels(color).slice(1);
  return fromChannels([255, ...rest.map((channel) => Math.round(channel + (goal - channel) * share))]);
}

function luminance(color: Argb): number {
  const [, red, green, blue] = channels(color).map((channel) => {
    const value = channel / 255;
    return value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
  }) as [number, number, number, number];
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}
