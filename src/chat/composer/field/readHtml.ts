import type { ComposedText, TextEntityInput } from "../../model/records/TextEntityInput.ts";
import type { EntityType } from "../text/ComposerEntity.ts";

const ofElements: Readonly<Record<string, EntityType>> = {
  B: { "@type": "textEntityTypeBold" },
  STRONG: { "@type": "textEntityTypeBold" },
  I: { "@type": "textEntityTypeItalic" },
  EM: { "@type": "textEntityTypeItalic" },
  U: { "@type": "textEntityTypeUnderline" },
  S: { "@type": "textEntityTypeStrikethrough" },
  DEL: { "@type": "textEntityTypeStrikethrough" },
  CODE: { "@type": "textEntityTypeCode" },
  PRE: { "@type": "textEntityTypePre" },
  BLOCKQUOTE: { "@type": "textEntityTypeBlockQuote" },
};

/**
 * The formatting that a copied piece of a web page has, put on the plain text that came with it. Nothing when
 * the two don't say the same.
 */
export function readHtml(html: string, plain: string): ComposedText | undefined {
  const positions = [...plain.matchAll(/\S/g)].map(({ index }) => index);
  const entities: TextEntityInput[] = [];
  let letters = "";
  const read = (node: Node): void => {
    if (node instanceof Text) letters += node.data.replace(/\s+/g, "");
    // Browsers put their words, often an emoji, into the plain text.
    if (node instanceof HTMLImageElement) letters += node.alt.replace(/\s+/g, "");
    if (!(node instanceof Element) || node.matches("style, script, title")) return;
    const start = letters.length;
    for (const child of node.childNodes) read(child);
    const end = letters.length;
    if (start === end || positions[end - 1] === undefined) return;
    let offset = positions[start]!;
    // Telegram cuts off what stands before a text and its formatting: code needs its first line's indentation.
    if (node.matches("pre, pre > code")) while (/[^\S\n]/.test(plain[offset - 1] ?? "")) offset -= 1;
    const length = positions[end - 1]! + 1 - offset;
    for (const type of typesOf(node)) entities.push({ "@type": "textEntity", offset, length, type });
  };
  read(new DOMParser().parseFromString(html, "text/html").body);
  return letters === plain.replace(/\s+/g, "") && entities.length > 0 ? { text: plain, entities } : undefined;
}

/** Styles win over the element: a copied piece often begins with a `b` that isn't bold. */
function typesOf(element: Element): EntityType[] {
  if (!(element instanceof HTMLElement)) return [];
  const { fontWeight, fontStyle, textDecorationLine, textDecoration } = element.style;
  const types = new Set<EntityType | undefined>();
  const isBold = fontWeight === "bold" || Number(fontWeight) >= 600;
  const own = ofElements[element.tagName];
  if (own && !(own === ofElements.B && fontWeight !== "" && !isBold)) types.add(own);
  if (isBold) types.add(ofElements.B);
  if (fontStyle === "italic") types.add(ofElements.I);
  const lines = textDecorationLine || textDecoration;
  if (element instanceof HTMLAnchorElement && /^https?:/.test(element.href))
    types.add({ "@type": "textEntityTypeTextUrl", url: element.href });
  else if (lines.includes("underline")) types.add(ofElements.U);
  if (lines.includes("line-through")) types.add(ofElements.S);
  return [...types].filter((type) => type !== undefined);
}
