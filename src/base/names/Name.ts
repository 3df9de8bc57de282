import { hasLatinSpelling, latinLetters } from "./latinLetters.ts";
import { plainLetters } from "./plainLetters.ts";
import { Spelling } from "./Spelling.ts";

const umlauts: Readonly<Record<string, string>> = { ä: "ae", ö: "oe", ü: "ue", å: "aa", ø: "oe", đ: "dj" };

/** A consonant before another one, for which Hindi mostly has a dot: "हिन्दी", "हिंदी". */
const nasal = /[\u0919\u091e\u0923\u0928\u092e]\u094d(?=[\u0915-\u0939])/g;

/** Koreans type "ㄱㅁㅅ" for "김민수". */
const onlyConsonants = /^[\u1100-\u1112]+$/;

/** A name, or what somebody typed of one, in the ways in which people write it. */
export class Name {
  readonly letters: string;
  readonly plain: Spelling;
  /** With "ue" for "ü", and other letters that take the place of one or two. */
  private readonly spelledOut: Spelling;
  private readonly isForeign: boolean;
  private latin: Spelling | undefined;

  constructor(text: string) {
    this.letters = plainLetters(text);
    this.plain = new Spelling(this.letters);
    const composed = text.normalize("NFC");
    const spelled = composed
      .replace(/[äöüåøđ]/gi, (letter) => umlauts[letter.toLowerCase()]!)
      .replace(nasal, "\u0902");
    this.spelledOut = spelled === composed ? this.plain : new Spelling(plainLetters(spelled));
    this.isForeign = hasLatinSpelling(this.letters);
  }

  /** How well it fits what somebody looks for: 0 when it doesn't, 3 when it begins like that. */
  likeness(wanted: Name): number {
    // Without any letter something else is meant, such as an emoji.
    if (wanted.plain.words.length === 0) return this.letters.includes(wanted.letters.trim()) ? 1 : 0;
    return (
      this.plain.likeness(wanted.plain) ||
      (onlyConsonants.test(wanted.letters) && this.koreanInitials.includes(wanted.letters) && 2) ||
      (this.spelledOut !== this.plain && this.spelledOut.likeness(wanted.plain)) ||
      (wanted.spelledOut !== wanted.plain &&
        (this.plain.likeness(wanted.spelledOut) || this.spelledOut.likeness(wanted.spelledOut))) ||
      (this.isForeign !== wanted.isForeign && this.inLatin.likeness(wanted.inLatin)) ||
      0
    );
  }

  /** The first letter of each Korean syllable. */
  private get koreanInitials(): string {
    return (this.letters.match(/[\u1100-\u1112](?=[\u1161-\u1175])/g) ?? []).join("");
  }

  private get inLatin(): Spelling {
    this.latin ??= new Spelling(latinLetters(this.letters));
    return this.latin;
  }
}
