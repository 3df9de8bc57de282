import { TdJson } from "../../../tdlib/TdJson.ts";
import { readEntities } from "../../composer/field/formattedClipboard.ts";
import type { TextEntityInput } from "../../model/records/TextEntityInput.ts";
import { endOf, startOf } from "../../model/sending/composedText.ts";

/** The formatting of what is selected, for the text that the browser makes of it; nothing when the two don't agree. */
export function selectedFormats(range: Range, text: string): readonly TextEntityInput[] {
  const positions = [...text.matchAll(/\S/g)].map(({ index }) => index);
  const entities: TextEntityInput[] = [];
  /** The latest piece of each, by the mark and the entity's place in it. */
  const pieces = new Map<string, number>();
  let letters = "";
  for (const node of textNodes(range)) {
    const from = node === range.startContainer ? range.startOffset : 0;
    const to = node === range.endContainer ? range.endOffset : node.data.length;
    const words = node.data.slice(from, to).replace(/\s+/g, "");
    const offset = positions[letters.length];
    letters += words;
    const last = positions[letters.length - 1];
    if (words === "" || offset === undefined || last === undefined) continue;
    for (const [key, entity] of formatsOf(node)) {
      const known = entities[pieces.get(key) ?? -1];
      // An entity is cut up by others that begin or end in it.
      if (known && text.slice(endOf(known), offset).trim() === "")
        entities[pieces.get(key)!] = { ...known, length: last + 1 - startOf(known) };
      else {
        pieces.set(key, entities.length);
        entities.push({ ...entity, offset, length: last + 1 - offset });
      }
    }
  }
  return letters === text.replace(/\s+/g, "") ? entities : [];
}

/** Those that can be selected, in their order. */
function* textNodes(range: Range): Generator<Text> {
  const root = range.commonAncestorContainer;
  if (root instanceof Text) yield root;
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  for (let node = walker.nextNode(); node; node = walker.nextNode())
    if (range.intersectsNode(node) && getComputedStyle(node.parentElement!).userSelect !== "none")
      yield node as Text;
}

function* formatsOf(node: Text): Generator<[string, TextEntityInput]> {
  for (let at = node.parentElement?.closest<HTMLElement>("[data-format]"); at; ) {
    for (const entity of readEntities(at.dataset.format!)) yield [TdJson.encode(entity), entity];
    at = at.parentElement?.closest<HTMLElement>("[data-format]");
  }
}
