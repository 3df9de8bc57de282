import type { ReactNode } from "react";
import text from "../../../theme/text.module.css";
import { splitBlocks, type TextPart } from "../segments/splitBlocks.ts";
import styles from "./blocks.module.css";
import { Latex } from "./Latex.tsx";
import { PictureBlock } from "./PictureBlock.tsx";
import { renderLines } from "./renderLines.tsx";
import type { RenderedText } from "./renderText.tsx";
import { TableBlock } from "./TableBlock.tsx";

/** The lines from `start` to `end`, with the tables, pictures and formulas between them. */
export function renderParts(from: RenderedText, start: number, end: number, corner?: ReactNode): ReactNode {
  const blocks = from.blocks.filter(({ offset, length }) => offset < end && offset + length > start);
  if (blocks.length === 0) return renderLines(from, start, end, corner);
  const parts = splitBlocks(from.text, blocks, start, end);
  return (
    <>
      {parts.map((part) =>
        part.block ? (
          renderBlock(from, part)
        ) : (
          <div key={part.start} dir="auto" className={text.toRead}>
            {renderLines(from, part.start, part.end, part === parts.at(-1) && corner)}
          </div>
        ),
      )}
      {parts.at(-1)?.block && corner}
    </>
  );
}

function renderBlock(from: RenderedText, { start, end, block }: TextPart): ReactNode {
  if (block?.rows) return <TableBlock key={start} from={from} table={block} />;
  if (block?.picture) return <PictureBlock key={start} picture={block.picture} />;
  return (
    <div key={start} className={styles.formula}>
      <Latex source={from.text.slice(start, end)} isDisplay />
    </div>
  );
}
