import type { en } from "./en.ts";
import type { Text } from "./Text.ts";

export type TextKey = keyof typeof en;

export type TextTable = Readonly<Record<string, Text>>;

type Placeholders<T> = T extends `${string}{${infer Name}}${infer Rest}` ? Name | Placeholders<Rest> : never;

type Wording<T> = T extends { readonly other: infer Other } ? Other : T;

type Expected<Key extends TextKey> = Placeholders<Wording<(typeof en)[Key]>>;

/** The text's own type when its placeholders are the English ones, else one that tells them. */
type Checked<Key extends TextKey, T> = [Placeholders<Wording<T>>] extends [Expected<Key>]
  ? [Expected<Key>] extends [Placeholders<Wording<T>>]
    ? T
    : { readonly mustHoldAllOf: Expected<Key> }
  : { readonly mustHoldOnly: Expected<Key> };

type Translation<Key extends TextKey, T> = {
  readonly [K in Key]: K extends keyof T ? Checked<K, T[K]> : Text;
} & { readonly [K in Exclude<keyof T, Key>]: never };

/** Declares a language's texts: a missing or unknown key and other placeholders don't compile. */
export function defineTexts<const T extends TextTable>(texts: T & Translation<TextKey, T>): TextTable {
  return texts;
}
