import { classNames } from "../../../base/classNames.ts";
import type { MessageTextEntity } from "../../../records/MessageTextEntity.ts";
import text from "../../../theme/text.module.css";
import styles from "./blocks.module.css";
import { renderLines } from "./renderLines.tsx";
import type { RenderedText } from "./renderText.tsx";

interface TableBlockProps {
  /** The text that has the table's words. */
  from: RenderedText;
  table: MessageTextEntity;
}

/** A table between the lines of a text. A wide one scrolls sideways. */
export function TableBlock({ from, table: { offset, rows = [] } }: TableBlockProps) {
  const columns = Math.max(...rows.map((row) => row.length));
  return (
    <div className={styles.frame}>
      <table className={styles.table}>
        <tbody>
          {rows.map((row, index) => (
            <tr key={index}>
              {row.map(({ start, end, isHeader }, column) => {
                const Cell = isHeader ? "th" : "td";
                const isRaised = isHeader || index === 0;
                return (
                  <Cell
                    key={column}
                    className={classNames(isRaised && styles.raised, isHeader && styles.head)}
                  >
                    <div dir="auto" className={text.toRead}>
                      {renderLines(from, offset + start, offset + end)}
                    </div>
                  </Cell>
                );
              })}
              {/* One for all that are missing: a long first row would make a million of them. */}
              {row.length < columns && <td colSpan={columns - row.length} />}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}
