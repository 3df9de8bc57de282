/*
 * Builds a complete TDLib object by laying the given fields over the blank of its class. A field
 * passed as undefined still replaces the empty value, and lists left out are the blank's shared
 * frozen ones.
 */
import { blank } from "./schema.ts";

type Blankable = string | number | boolean | readonly unknown[];
type OptionalKeys<T> = {
  [K in keyof T]-?: K extends "@type"
    ? never
    : undefined extends T[K]
      ? K
      : T[K] extends Blankable
        ? K
        : never;
}[keyof T];

/** A TDLib object of which only what isn't empty must be said. */
type Sparse<T> = T extends unknown
  ? Omit<T, OptionalKeys<T>> & { [K in OptionalKeys<T>]?: T[K] | undefined }
  : never;

export function make<T extends { "@type": string }>(fields: Sparse<T>): T {
  const type = (fields as { "@type": string })["@type"];
  return { ...blank(type), ...fields } as unknown as T;
}
