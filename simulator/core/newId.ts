/** An id below 2³¹ that no earlier run gave: a program may remember those. */
export const newId = (): number => (crypto.getRandomValues(new Uint32Array(1))[0] as number) >>> 1;
