import { rightToLeft } from "../../../base/rightToLeft.ts";

/**
 * Addresses, numbers, "@names" and "#tags" run from left to right in any text, unless they are in Hebrew or the like. With a
 * direction of their own they leave that of their line to its other words.
 */
export const linkDirection = (words: string): "ltr" | undefined =>
  rightToLeft.test(/\p{L}/u.exec(words)?.[0] ?? "") ? undefined : "ltr";
