/*
 * Draws one table draft as a grid of text inputs below a row of buttons. The draft owns the cells:
 * each input shows what the draft's rows hold, and every change is written back by row and column,
 * after which the new rows bring the new drawing. Rows and columns are added and removed by the
 * draft itself, while taking away the whole table is left to the parent through onRemove.
 */
import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { goOnWithEnter } from "../../../components/controls/goOnWithEnter.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { FrostedCard } from "../../../components/frosted/FrostedCard.tsx";
import { AppIcon, type AppIconName } from "../../../components/icons/AppIcon.tsx";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { RichTableDraft } from "./RichTableDraft.ts";
import styles from "./TableEditor.module.css";

interface TableEditorProps {
  table: RichTableDraft;
  /**
   * Stands behind the word for a table in the heading, and in the name that is read out for the
   * grid, so that several tables in a post can be told apart.
   */
  ordinal: number;
  onRemove: () => void;
}

/** A table as a grid of one-line fields. */
export function TableEditor({ table, ordinal, onRemove }: TableEditorProps) {
  const { l10n } = useL10n();
  // Only the rows are selected. The canAddColumn, canRemoveRow and canRemoveColumn flags below are
  // read from the table during the drawing, so they are as fresh as the last one.
  const rows = useSelector(table, (model) => model.rows);
  const title = `${l10n("richTextComposerInsertTable")} ${ordinal}`;
  // Called as a function and not used as a component: a component defined in here would be a new
  // type at each drawing, and React would mount its buttons anew.
  const button = (icon: AppIconName, label: TextKey, isEnabled: boolean, act: () => void) => (
    <IconButton
      icon={icon}
      label={l10n(label)}
      size={17}
      target={32}
      disabled={!isEnabled}
      className={styles.button}
      onTap={act}
    />
  );
  // The height limit of the grid follows its rows: 1 row gives 60, which is raised to 102, 3 rows
  // give 144, and from 6 rows (270) on it stays at 260. Rows and cells are keyed by position, as
  // they have no identity of their own: an input stays where it is and takes whatever text the
  // draft now has there.
  return (
    <FrostedCard outerPadding="0 12px 12px" className={styles.card}>
      <div className={styles.header}>
        <AppIcon icon="table" size={18} />
        <h3 className={styles.title}>{title}</h3>
        {button("plus", "richTextComposerAddRow", true, () => table.addRow())}
        {button("tableColumnAdd", "richTextComposerAddColumn", table.canAddColumn, () => table.addColumn())}
        {button("tableRowRemove", "richTextComposerRemoveRow", table.canRemoveRow, () => table.removeRow())}
        {button("tableColumnRemove", "richTextComposerRemoveColumn", table.canRemoveColumn, () =>
          table.removeColumn(),
        )}
        <IconButton
          icon="trash"
          label={l10n("richTextComposerRemoveTable")}
          size={17}
          target={32}
          color="var(--tag-red)"
          onTap={onRemove}
        />
      </div>
      <div
        className={styles.scroller}
        style={{ maxHeight: Math.min(260, Math.max(102, rows.length * 42 + 18)) }}
      >
        <table className={styles.table} aria-label={title}>
          <tbody>
            {rows.map((row, rowIndex) => (
              <tr key={rowIndex}>
                {row.map((cell, column) => (
                  <td key={column} className={classNames(styles.cell, rowIndex === 0 && styles.head)}>
                    <input
                      className={styles.field}
                      dir="auto"
                      autoComplete="off"
                      enterKeyHint="next"
                      aria-label={`${rowIndex + 1}, ${column + 1}`}
                      value={cell}
                      onChange={(event) => table.write(rowIndex, column, event.target.value)}
                      onKeyDown={(event) => goOnWithEnter(event, () => {})}
                    />
                  </td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </div>
    </FrostedCard>
  );
}
