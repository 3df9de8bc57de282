/** A text, or one for each plural form of its count, which is {value1}. */
export type Text = string | PluralText;

interface PluralText {
  readonly one: string;
  readonly other: string;
}
