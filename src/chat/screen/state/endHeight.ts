/** So near to the end, in layout pixels, the newest message is before the reader. */
export const endHeight = 72;
