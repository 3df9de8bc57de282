export interface SentencePart {
  readonly text: string;
  /** Somebody's name, or what else isn't the program's own words. */
  readonly isName: boolean;
}

/** A sentence and the names in it, which were put there with `named`. */
export const sentenceParts = (sentence: string): readonly SentencePart[] =>
  sentence
    .split(/[\u2068\u2069]/)
    .map((text, index) => ({ text, isName: index % 2 === 1 }))
    .filter(({ text }) => text !== "");
