/*
 * Draws a text with its entities as a column of plain lines, code blocks and quotes. The text is
 * first split into parts, and the inner formatting of each is then rendered from one shared
 * description, which also carries what the reader has revealed. The end piece goes into the last
 * part if that is plain lines, and otherwise into a row of its own below.
 */
import { type ReactNode, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { MessageTextEntity } from "../../tdlib/records/MessageTextEntity.ts";
import styles from "./FormattedText.module.css";
import { CodeBlock } from "./pieces/CodeBlock.tsx";
import { QuoteBlock } from "./pieces/QuoteBlock.tsx";
import { type RenderedText, renderText } from "./pieces/renderText.tsx";
import { splitBlocks } from "./segments/splitBlocks.ts";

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

/** A formatted text as messages show it: lines, quotes and code from top to bottom. */
export function FormattedText({ text, entities, end, onCommand, className }: FormattedTextProps) {
  const [revealed, setRevealed] = useState(noKeys);
  // Quotes are taken out here because QuoteBlock draws them around the content; splitBlocks below
  // still gets them, as it needs them to find the parts.
  const from: RenderedText = {
    text,
    entities: entities.filter((entity) => !MessageTextEntity.isBlockQuote(entity)),
    revealed,
    // React compares state by identity, so adding to the old set would draw nothing new; a copy
    // does.
    onReveal: (key) => setRevealed((keys) => new Set(keys).add(key)),
    onCommand,
  };
  const parts = splitBlocks(text, entities);
  const isLast = (index: number) => index === parts.length - 1;
  const corner = end && <span className={styles.end}>{end}</span>;
  return (
    <div className={classNames(styles.text, className)}>
      {parts.map(({ start, end: partEnd, block }, index) => {
        // Start and end count from the beginning of the whole text, as the entities' offsets do,
        // so the text isn't cut before rendering.
        const content = renderText(from, start, partEnd);
        if (!block) {
          return (
            <div key={start} dir="auto" className={styles.lines}>
              {content}
              {isLast(index) && corner}
            </div>
          );
        }
        if (MessageTextEntity.isPreBlock(block)) {
          return (
            <CodeBlock key={start} language={block.language} code={text.slice(start, partEnd)}>
              {content}
            </CodeBlock>
          );
        }
        return (
          <QuoteBlock key={start} isExpandable={MessageTextEntity.isExpandableBlockQuote(block)}>
            {content}
          </QuoteBlock>
        );
      })}
      {parts.at(-1)?.block && <div className={styles.lines}>{corner}</div>}
    </div>
  );
}
