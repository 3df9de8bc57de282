/*
 * Joins two edits of one draft so that neither side's text is lost, moving entity offsets to fit
 * the result.
 */
import type { ComposedText, TextEntityInput } from "../../model/records/TextEntityInput.ts";
import { endOf, joined, startOf } from "../../model/sending/composedText.ts";

/** Two changes of one text: what the user wrote, and what came behind it, before it or in its place. */
export function mergeDraft(before: string, written: ComposedText, come: ComposedText): ComposedText {
  const { text, entities } = written;
  // With before "ab", written "abX" and come "abcd", the result is "abXcd": an entity at 2 in come
  // moves by 3 - 2 to 3. Entities that begin inside before are left out, since written brings its
  // own.
  if (come.text.startsWith(before)) {
    const from = before.length;
    const added = come.entities.filter((one) => startOf(one) >= from);
    return {
      text: text + come.text.slice(from),
      entities: [...entities, ...moved(added, text.length - from)],
    };
  }
  if (come.text.endsWith(before)) {
    const to = come.text.length - before.length;
    const added = come.entities.filter((one) => endOf(one) <= to);
    return { text: come.text.slice(0, to) + text, entities: [...added, ...moved(entities, to)] };
  }
  return joined(come, written);
}

const moved = (entities: readonly TextEntityInput[], by: number) =>
  entities.map((one) => ({ ...one, offset: startOf(one) + by }));
