/** A colour as one unsigned number: alpha in bits 24-31, then red, green and blue. */
export type Argb = number;

/** A colour from a 24-bit RGB value and an opacity from 0 to 1. */
export function rgb(value: number, opacity = 1): Argb {
  return fromChannels([Math.round(opacity * 255), (value >> 16) & 255, (value >> 8) & 255, value & 255]);
}

export function withOpacity(color: Argb, opacity: number): Argb {
  return rgb(color, opacity);
}

/** The colour for a style sheet or a canvas. */
export function cssColor(color: Argb): string {
  const [alpha, red, green, blue] = channels(color);
  const digits = alpha === 255 ? [red, green, blue] : [red, green, blue, alpha];
  return `#${digits.map((digit) => digit.toString(16).padStart(2, "0")).join("")}`;
}

export function lerpColor(from: Argb, to: Argb, t: number): Argb {
  const target = channels(to);
  return fromChannels(
    channels(from).map((channel, i) => {
      const mixed = Math.round(channel + (target[i]! - channel) * t);
      return Math.min(255, Math.max(0, mixed));
    }),
  );
}

/** Alpha, red, green and blue. */
export function channels(color: Argb): [number, number, number, number] {
  return [(color >>> 24) & 255, (color >>> 16) & 255, (color >>> 8) & 255, color & 255];
}

export function fromChannels(values: readonly number[]): Argb {
  return values.reduce((color, value) => ((color << 8) | value) >>> 0, 0);
}
