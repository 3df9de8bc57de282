import type { ReactNode } from "react";
import { MessageTextEntity } from "../../../records/MessageTextEntity.ts";
import { splitBlocks } from "../segments/splitBlocks.ts";
import styles from "./blocks.module.css";
import { Latex } from "./Latex.tsx";
import { renderLines } from "./renderLines.tsx";
import type { RenderedText } from "./renderText.tsx";
import { TableBlock } from "./TableBlock.tsx";

/** The lines from `start` to `end`, with the tables and formulas between them. */
export function renderParts(from: RenderedText, start: number, end: number, corner?: ReactNode): ReactNode {
  const blocks = from.blocks.filter(({ offset, length }) => offset < end && offset + length > start);
  if (blocks.length === 0) return renderLines(from, start, end, corner);
  const parts = splitBlocks(from.text, blocks, start, end);
  return (
    <>
      {parts.map((part) => {
        const { block } = part;
        if (block && MessageTextEntity.isTable(block))
          return <TableBlock key={part.start} from={from} table={block} />;
        if (block)
          return (
            <div key={part.start} className={styles.formula}>
              <Latex source={from.text.slice(part.start, part.end)} isDisplay />
            </div>
          );
        return (
          <div key={part.start} dir="auto">
            {renderLines(from, part.start, part.end, part === parts.at(-1) && corner)}
          </div>
        );
      })}
      {parts.at(-1)?.block && corner}
    </>
  );
}
