const stepCount = 100;
const bitsEach = 5;
const loudest = 2 ** bitsEach - 1;

/** The loudness of a recording in a hundred steps of five bits, the lowest bits first, as base64. */
export function packWaveform(peaks: readonly number[]): string {
  const steps = Array.from({ length: stepCount }, (_, index) => {
    const first = Math.floor((index * peaks.length) / stepCount);
    const end = Math.max(first + 1, Math.floor(((index + 1) * peaks.length) / stepCount));
    return Math.max(0, ...peaks.slice(first, end));
  });
  const highest = Math.max(...steps);
  const bytes = new Uint8Array(Math.ceil((stepCount * bitsEach) / 8));
  steps.forEach((step, index) => {
    const value = highest > 0 ? Math.round((step / highest) * loudest) : 0;
    const bit = index * bitsEach;
    const shifted = value << (bit % 8);
    bytes[bit >> 3]! |= shifted & 255;
    if (shifted > 255) bytes[(bit >> 3) + 1]! |= shifted >> 8;
  });
  return btoa(String.fromCharCode(...bytes));
}
