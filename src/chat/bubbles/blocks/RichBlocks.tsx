import { classNames } from "../../../base/classNames.ts";
import type { RichMessageBlock, RichMessageTableCell } from "../../../records/RichMessageBlock.ts";
import { FormattedTextView } from "../../richText/FormattedTextView.tsx";
import { Latex } from "../../richText/pieces/Latex.tsx";
import styles from "./RichBlocks.module.css";

interface RichBlocksProps {
  blocks: readonly RichMessageBlock[];
  onCommand?: (command: string) => void;
}

/** The tables and formulas below a text. */
export function RichBlocks({ blocks, onCommand }: RichBlocksProps) {
  if (blocks.length === 0) return null;
  return (
    <div className={styles.blocks}>
      {blocks.map((block, index) => {
        if (block.rows.length > 0) return <Table key={index} block={block} onCommand={onCommand} />;
        if (!block.mathExpression) return null;
        return (
          <div key={index} className={styles.formula}>
            <Latex source={block.mathExpression} isDisplay />
          </div>
        );
      })}
    </div>
  );
}

interface TableProps extends Pick<RichBlocksProps, "onCommand"> {
  block: RichMessageBlock;
}

function Table({ block: { rows, caption, captionEntities }, onCommand }: TableProps) {
  const columns = Math.max(...rows.map((row) => row.length));
  return (
    <div className={styles.tableBlock}>
      {caption !== "" && (
        <FormattedTextView text={caption} entities={captionEntities} onCommand={onCommand} />
      )}
      <div className={styles.frame}>
        <table className={styles.table}>
          <tbody>
            {rows.map((row, index) => (
              <tr key={index}>
                {row.map((cell, column) => (
                  <Cell key={column} cell={cell} isInFirstRow={index === 0} onCommand={onCommand} />
                ))}
                {/* One for all that are missing: a long first row would make a million of them. */}
                {row.length < columns && <td colSpan={columns - row.length} />}
              </tr>
            ))}
          </tbody>
        </table>
      </div>
    </div>
  );
}

interface CellProps extends Pick<RichBlocksProps, "onCommand"> {
  cell: RichMessageTableCell;
  isInFirstRow: boolean;
}

function Cell({ cell, isInFirstRow, onCommand }: CellProps) {
  const { isHeader } = cell;
  const Tag = isHeader ? "th" : "td";
  return (
    <Tag className={classNames((isHeader || isInFirstRow) && styles.raised, isHeader && styles.head)}>
      {cell.text ? (
        <FormattedTextView text={cell.text} entities={cell.entities} onCommand={onCommand} />
      ) : (
        "\u200b"
      )}
    </Tag>
  );
}
