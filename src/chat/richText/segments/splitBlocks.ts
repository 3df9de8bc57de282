import { MessageTextEntity } from "../../../records/MessageTextEntity.ts";

/** A part of a text that is drawn as a view of its own: running text, or the block of an entity. */
export interface TextPart {
  readonly start: number;
  readonly end: number;
  /** The quote or code that the part is. */
  readonly block?: MessageTextEntity;
}

/** Running text and blocks from top to bottom. A block that begins inside an earlier one only gives its rest. */
export function splitBlocks(
  text: string,
  entities: readonly MessageTextEntity[],
  isBlock: (entity: MessageTextEntity) => boolean = isQuoteOrCode,
): readonly TextPart[] {
  const blocks = entities.filter(isBlock);
  if (blocks.length === 0) return [{ start: 0, end: text.length }];
  const parts: TextPart[] = [];
  let at = 0;
  const addText = (end: number) => {
    // The line break between text and block is the block's own edge.
    const from = at > 0 && text[at] === "\n" ? at + 1 : at;
    const to = end < text.length && text[end - 1] === "\n" ? end - 1 : end;
    if (from < to) parts.push({ start: from, end: to });
  };
  for (const block of blocks.sort((a, b) => a.offset - b.offset)) {
    const start = Math.max(at, Math.min(block.offset, text.length));
    const end = Math.min(block.offset + block.length, text.length);
    if (end <= at || end <= start) continue;
    addText(start);
    parts.push({ start, end, block });
    at = end;
  }
  addText(text.length);
  return parts;
}

function isQuoteOrCode(entity: MessageTextEntity): boolean {
  return MessageTextEntity.isBlockQuote(entity) || MessageTextEntity.isPreBlock(entity);
}
