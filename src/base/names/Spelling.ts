const word = /[\p{L}\p{N}\p{M}]+/gu;

/** One way to write a name: its words in plain letters, without what stands between them. */
export class Spelling {
  readonly words: readonly string[];
  /** All words in one, as people write them who leave out blanks, hyphens and apostrophes. */
  private readonly joined: string;

  constructor(letters: string) {
    this.words = letters.match(word) ?? [];
    this.joined = this.words.join("");
  }

  /** 3 when it begins like the other, 2 when words of it do, 1 when they only hold it, 0 when something is missing. */
  likeness({ words, joined }: Spelling): number {
    // In Latin letters, nothing is left of a soft sign.
    if (words.length === 0) return 0;
    if (this.joined.startsWith(joined)) return 3;
    let least = 2;
    for (const part of words) {
      least = Math.min(least, this.likenessOfPart(part));
      if (least === 0) return 0;
    }
    return least;
  }

  private likenessOfPart(part: string): number {
    if (!this.joined.includes(part)) return 0;
    let start = 0;
    for (const { length } of this.words) {
      if (this.joined.startsWith(part, start)) return 2;
      start += length;
    }
    // One word's end and the next one's beginning make no part of a name.
    return this.words.some((each) => each.includes(part)) ? 1 : 0;
  }
}
