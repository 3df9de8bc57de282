/*
 * Lays out the blocks of a long post, a table editor for each table and a text field for each
 * text. Focusing a field makes its block the active one, and each field gives its editor to its
 * block, through which the toolbar and this code set the focus.
 */
import { useSelector } from "../../../base/useSelector.ts";
import { ComposerField } from "../field/ComposerField.tsx";
import { RichTableDraft } from "./RichTableDraft.ts";
import type { RichTextBlock } from "./RichTextBlock.ts";
import type { RichTextComposerState } from "./RichTextComposerState.ts";
import styles from "./RichTextContent.module.css";
import { TableEditor } from "./TableEditor.tsx";

interface ContentProps {
  state: RichTextComposerState;
  hint: string;
}

/** The fields of a long post from top to bottom. */
export function RichTextContent({ state, hint }: ContentProps) {
  const blocks = useSelector(state, (model) => model.blocks);
  // Counted anew on each render, so the tables below a removed one move up by one.
  let tables = 0;
  return (
    <div className={styles.content} data-fields>
      {blocks.map((block) =>
        block instanceof RichTableDraft ? (
          <TableEditor
            key={block.key}
            table={block}
            ordinal={++tables}
            onRemove={() => {
              state.removeTable(block);
              state.activeBlock.editor?.focus();
            }}
          />
        ) : (
          <TextField key={block.key} state={state} hint={hint} block={block} isAlone={blocks.length === 1} />
        ),
      )}
    </div>
  );
}

function TextField({
  state,
  hint,
  block,
  isAlone,
}: ContentProps & { block: RichTextBlock; isAlone: boolean }) {
  const hasAnyText = useSelector(state, (model) => model.hasAnyText);
  const lines = useSelector(block.controller, ({ text }) => text.split("\n").length);
  // A text alone has no set height. Otherwise one line gives 109, raised to 120, five give 201,
  // and eight give 270, cut to 260.
  const height = isAlone ? undefined : Math.min(260, Math.max(120, 23 * lines + 86));
  return (
    <div className={isAlone ? styles.alone : styles.text} style={{ height }}>
      <ComposerField
        controller={block.controller}
        hint={hint}
        showsHint={!hasAnyText}
        onFocus={() => {
          state.activeBlock = block;
        }}
        onEditor={(editor) => {
          block.editor = editor;
          // Only the active block takes the focus when its editor appears. After a table is
          // inserted that is the new text below it.
          if (!editor || state.activeBlock !== block) return;
          editor.focus();
          // Below a new table it may begin out of view.
          if (!isAlone) editor.view.dom.scrollIntoView({ block: "nearest" });
        }}
      />
    </div>
  );
}
