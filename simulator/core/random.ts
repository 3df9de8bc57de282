/** The same inputs always give the same number from 0 up to 1. */
export function chance(seed: number, index = 0, salt = 0): number {
  let h = Math.imul(seed ^ 0x9e3779b9, 0x85ebca6b) ^ Math.imul(index + 0x165667b1, 0xc2b2ae35);
  h = Math.imul(h ^ (h >>> 15) ^ Math.imul(salt + 1, 0x27d4eb2f), 0x2c1b3c6d);
  h = Math.imul(h ^ (h >>> 12), 0x297a2d39);
  return ((h ^ (h >>> 15)) >>> 0) / 4294967296;
}

/**
 * Scales to an integer from 0 to `below` - 1: a chance of 0.75 with `below` 4 gives 3.
 */
export const whole = (below: number, seed: number, index = 0, salt = 0) =>
  Math.floor(chance(seed, index, salt) * below);

/**
 * The list must not be empty: the index would be 0 and the result undefined, which the cast hides.
 */
export const pick = <T>(from: readonly T[], seed: number, index = 0, salt = 0): T =>
  from[whole(from.length, seed, index, salt)] as T;

/**
 * `Math.imul` keeps the state within 32 bits, and `>>> 0` makes it unsigned at the end.
 */
export function seedOf(text: string): number {
  let h = 0x811c9dc5;
  for (let i = 0; i < text.length; i++) h = Math.imul(h ^ text.charCodeAt(i), 0x01000193);
  return h >>> 0;
}
