import type { Written } from "../telegram/scheme/Tl.ts";

type Entity = Written<"MessageEntity">;
type Mark = Entity extends infer One ? (One extends Entity ? Omit<One, "offset" | "length"> : never) : never;

/** A text as other apps send it, from its pieces: plain ones, and marked ones with their marks. */
export function markedText(
  ...pieces: readonly (string | readonly [words: string, ...marks: Mark[]])[]
): [text: string, { entities: Entity[] }] {
  let text = "";
  const entities: Entity[] = [];
  for (const piece of pieces) {
    const [words, ...marks] = typeof piece === "string" ? [piece] : piece;
    for (const mark of marks) entities.push({ ...mark, offset: text.length, length: words.length } as Entity);
    text += words;
  }
  return [text, { entities }];
}
