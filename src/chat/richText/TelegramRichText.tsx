import { type CSSProperties, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { MessageTextEntity } from "../../records/MessageTextEntity.ts";
import { renderParts } from "./pieces/renderParts.tsx";
import type { RenderedText } from "./pieces/renderText.tsx";
import { splitBlocks } from "./segments/splitBlocks.ts";
import styles from "./TelegramRichText.module.css";

interface TelegramRichTextProps {
  text: string;
  entities?: readonly MessageTextEntity[];
  /** Any CSS colour; the brand colour when absent. */
  linkColor?: string;
  /** The fill of quotes. Without it they are drawn like the text around them. */
  quoteColor?: string;
  /** Gives the text its size and colour. */
  className?: string;
}

const noEntities: readonly MessageTextEntity[] = [];
const noKeys: ReadonlySet<string> = new Set();

/** A formatted text outside message bubbles. Formatting that doesn't fit the text is left out. */
export function TelegramRichText(props: TelegramRichTextProps) {
  const { text, entities = noEntities, quoteColor, linkColor } = props;
  const [revealed, setRevealed] = useState(noKeys);
  if (text === "") return null;
  const fitting = entities
    .filter(({ offset, length }) => offset >= 0 && length > 0 && offset + length <= text.length)
    .sort((a, b) => a.offset - b.offset || b.length - a.length);
  const from: RenderedText = {
    text,
    entities: fitting.filter((entity) => !MessageTextEntity.isPageBlock(entity)),
    blocks: fitting.filter(MessageTextEntity.isPageBlock),
    revealed,
    onReveal: (key) => setRevealed((keys) => new Set(keys).add(key)),
    hasInlineBlocks: true,
    links: "withoutDomains",
  };
  const quotes = quoteColor === undefined ? [] : fitting.filter(MessageTextEntity.isBlockQuote);
  const style = { "--text-link": linkColor, "--quote-fill": quoteColor } as CSSProperties;
  return (
    <div className={classNames(styles.text, props.className)} style={style}>
      {splitBlocks(text, quotes).map(({ start, end, block }) => {
        const lines = (
          <div key={start} dir="auto" className={styles.lines}>
            {renderParts(from, start, end)}
          </div>
        );
        if (!block) return lines;
        return (
          <blockquote key={start} className={styles.quote}>
            {lines}
          </blockquote>
        );
      })}
    </div>
  );
}
