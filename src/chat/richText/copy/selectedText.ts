import { readEntities } from "../../composer/field/formattedClipboard.ts";
import { TextLines } from "../../composer/field/TextLines.ts";
import type { EntityType } from "../../composer/text/ComposerEntity.ts";

/** What is selected on the screen, with the formatting that its messages have. What can't be selected isn't there. */
export function selectedText(range: Range): TextLines {
  const lines = new TextLines();
  let row: Element | null = null;
  /** The message's own, by what their marks say. */
  const known = new Map<string, EntityType>();

  const formatsOf = (element: Element): readonly EntityType[] => {
    const formats: EntityType[] = [];
    const ownRow = element.closest("[data-bubble-row]");
    if (ownRow !== row) known.clear();
    row = ownRow;
    for (let at = element.closest<HTMLElement>("[data-format]"); at; ) {
      for (const entity of readEntities(at.dataset.format!)) {
        const key = JSON.stringify([entity.offset, entity.length, Object.values(entity.type!).map(String)]);
        if (!known.has(key)) known.set(key, entity.type!);
        formats.push(known.get(key)!);
      }
      at = at.parentElement?.closest<HTMLElement>("[data-format]") ?? null;
    }
    return formats;
  };

  const readText = (node: Text, { userSelect, whiteSpaceCollapse }: CSSStyleDeclaration) => {
    if (userSelect === "none") return;
    const from = node === range.startContainer ? range.startOffset : 0;
    const to = node === range.endContainer ? range.endOffset : node.data.length;
    const parent = node.parentElement!;
    // "In five minutes" would soon be wrong.
    const text = parent.dataset.copied ?? node.data.slice(from, to);
    lines.add(text, formatsOf(parent), whiteSpaceCollapse !== "collapse");
  };

  const read = (node: Node, around: CSSStyleDeclaration): void => {
    if (!range.intersectsNode(node)) return;
    if (node instanceof Text) readText(node, around);
    if (!(node instanceof Element)) return;
    const style = getComputedStyle(node);
    const { display, position, userSelect } = style;
    if (display === "none" || style.visibility === "hidden") return;
    const isShut = userSelect === "none";
    const isCell = display === "table-cell" && !isShut;
    const isInLine = /^(inline|contents|ruby)/.test(display) || /^(absolute|fixed)$/.test(position);
    // A picture within a line has blocks, too.
    const isBlock = !isShut && !isCell && !isInLine && node.textContent !== "";
    if (node instanceof HTMLBRElement) lines.breakLine();
    if (isCell && node.previousElementSibling) lines.beginCell();
    if (isBlock) lines.endLine();
    for (const child of node.childNodes) read(child, style);
    if (isBlock) lines.endLine();
  };

  const root = range.commonAncestorContainer;
  read(root, getComputedStyle(root instanceof Element ? root : root.parentElement!));
  return lines;
}
