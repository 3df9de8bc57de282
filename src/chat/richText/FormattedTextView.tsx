import { type ReactNode, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { MessageTextEntity } from "../../records/MessageTextEntity.ts";
import styles from "./FormattedTextView.module.css";
import { CodeBlock } from "./pieces/CodeBlock.tsx";
import { QuoteBlock } from "./pieces/QuoteBlock.tsx";
import { renderParts } from "./pieces/renderParts.tsx";
import { type RenderedText, renderText } from "./pieces/renderText.tsx";
import { splitBlocks, type TextPart } from "./segments/splitBlocks.ts";

interface FormattedTextProps {
  text: string;
  entities: readonly MessageTextEntity[];
  /** Stands in the corner at the end: on the last line where there is room, else below. */
  end?: ReactNode;
  /** What a tap on a bot command does. */
  onCommand?: (command: string) => void;
  className?: string;
}

const noKeys: ReadonlySet<string> = new Set();

function isWithinLines(entity: MessageTextEntity): boolean {
  return !MessageTextEntity.isBlockQuote(entity) && !MessageTextEntity.isPageBlock(entity);
}

function isQuoteOrCode(entity: MessageTextEntity): boolean {
  return MessageTextEntity.isBlockQuote(entity) || MessageTextEntity.isPreBlock(entity);
}

/** A formatted text as messages show it: lines and the blocks between them, from top to bottom. */
export function FormattedTextView({ text, entities, end, onCommand, className }: FormattedTextProps) {
  const [revealed, setRevealed] = useState(noKeys);
  const from: RenderedText = {
    text,
    entities: entities.filter(isWithinLines),
    blocks: entities.filter(MessageTextEntity.isPageBlock),
    revealed,
    onReveal: (key) => setRevealed((keys) => new Set(keys).add(key)),
    onCommand,
  };
  const parts = splitBlocks(text, entities.filter(isQuoteOrCode));
  const corner = end && (
    <span className={styles.end} data-corner>
      {end}
    </span>
  );
  const lines = (part: TextPart, ownClass?: string) => (
    <div key={part.start} dir="auto" className={classNames(styles.lines, ownClass)}>
      {renderParts(from, part.start, part.end, part === parts.at(-1) && corner)}
    </div>
  );
  // Nearly every text: a long chat feels each element less.
  if (parts.length === 1 && !parts[0]!.block) return lines(parts[0]!, className);
  return (
    <div className={classNames(styles.text, className)}>
      {parts.map((part) => {
        const { start, end: partEnd, block } = part;
        if (!block) return lines(part);
        if (MessageTextEntity.isPreBlock(block)) {
          // The line break that opens a block isn't an empty line of it.
          const codeStart = text[start] === "\n" ? start + 1 : start;
          return (
            <CodeBlock key={start} language={block.language} code={text.slice(codeStart, partEnd)}>
              {renderText(from, codeStart, partEnd)}
            </CodeBlock>
          );
        }
        return (
          <QuoteBlock key={start} quote={block}>
            {renderParts(from, start, partEnd)}
          </QuoteBlock>
        );
      })}
      {parts.at(-1)?.block && <div className={styles.lines}>{corner}</div>}
    </div>
  );
}
