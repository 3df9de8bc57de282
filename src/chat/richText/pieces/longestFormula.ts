/** Letters. Nobody reads more, and drawing one takes many times as long as a text. */
export const longestFormula = 1000;
