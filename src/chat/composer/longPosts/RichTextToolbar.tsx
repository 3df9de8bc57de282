/*
 * Offers the formatting and block tools of a long post and applies them to its active text. Every
 * button runs through the same steps: end the composition, act on the block, and focus whichever
 * block is active afterwards. Pressing the mouse on the bar is kept from taking the focus, so the
 * field and its selection stay as they were. Formats also show whether they are on, while the
 * other tools just act.
 */
import type { ReactNode } from "react";
import { useSelector } from "../../../base/useSelector.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { PlainFormat } from "../text/ComposerEntity.ts";
import type { RichTextBlock } from "./RichTextBlock.ts";
import type { RichTextComposerState } from "./RichTextComposerState.ts";
import styles from "./RichTextToolbar.module.css";

interface ToolbarProps {
  state: RichTextComposerState;
}

/** What can be done with the text that was written in last. */
export function RichTextToolbar({ state }: ToolbarProps) {
  const { l10n } = useL10n();
  // Makes a button that has no on or off state. The action gets the active block, which inserting
  // a table ignores, as that changes the list of blocks and not just one text.
  const tool = (label: TextKey, face: ReactNode, act: (block: RichTextBlock) => void) => (
    <Tool state={state} label={label} act={act}>
      {face}
    </Tool>
  );
  return (
    <div className={styles.toolbar} role="toolbar" onMouseDown={(event) => event.preventDefault()}>
      <div className={styles.group}>
        <Format state={state} type="textEntityTypeBold" label="richTextComposerFormatBold">
          {l10n("richTextComposerFormatBoldMark")}
        </Format>
        <Format state={state} type="textEntityTypeItalic" label="richTextComposerFormatItalic">
          {l10n("richTextComposerFormatItalicMark")}
        </Format>
        <Format state={state} type="textEntityTypeUnderline" label="richTextComposerFormatUnderline">
          {l10n("richTextComposerFormatUnderlineMark")}
        </Format>
        <Format state={state} type="textEntityTypeStrikethrough" label="richTextComposerFormatStrikethrough">
          {l10n("richTextComposerFormatStrikethroughMark")}
        </Format>
      </div>
      <div className={styles.group}>
        <Format state={state} type="textEntityTypeCode" label="richTextComposerFormatCode">
          {"</>"}
        </Format>
        <Format state={state} type="textEntityTypeSpoiler" label="richTextComposerFormatSpoiler">
          {l10n("richTextComposerFormatSpoiler")}
        </Format>
        <Format state={state} type="textEntityTypeBlockQuote" label="messageActionQuote">
          <AppIcon icon="quote" size={18} />
        </Format>
        {tool("sharedMediaLinks", <AppIcon icon="link" size={18} />, (block) => block.insertLink())}
      </div>
      <div className={styles.group}>
        {tool("richTextComposerHeading", "H1", (block) => block.makeHeading(l10n("richTextComposerHeading")))}
        {tool("richTextComposerBulletList", "•", (block) => block.makeList(() => "- "))}
        {tool("richTextComposerNumberedList", "1.", (block) => block.makeList((index) => `${index + 1}. `))}
        {tool("composerChecklist", <AppIcon icon="checkboxChecked" size={18} />, (block) =>
          block.makeList(() => "- [ ] "),
        )}
        {tool("richTextComposerCodeBlock", <AppIcon icon="codeBlock" size={18} />, (block) =>
          block.insertCode(),
        )}
        {tool("richTextComposerInsertTable", <AppIcon icon="table" size={18} />, () => state.insertTable())}
      </div>
    </div>
  );
}

interface ToolProps extends ToolbarProps {
  label: TextKey;
  children: ReactNode;
}

/** Shows whether the selection has its formatting. */
function Format({ type, ...rest }: ToolProps & { type: PlainFormat }) {
  const { l10n } = useL10n();
  // Listening to the state is enough: it passes on what the controllers of its texts tell, and
  // also tells when another block becomes active.
  const isOn = useSelector(rest.state, (model) => model.activeBlock.controller.selectionHasFormat(type));
  // The label serves as the placeholder too. With nothing selected and the format off, "Bold" or
  // its translation is put in to be typed over.
  return <Tool {...rest} isOn={isOn} act={(block) => block.toggleFormat(type, l10n(rest.label))} />;
}

function Tool(props: ToolProps & { isOn?: boolean; act: (block: RichTextBlock) => void }) {
  const { state, label, isOn, act, children } = props;
  const { l10n } = useL10n();
  const use = async () => {
    // Taken before the wait, so that the tool acts on the block that was active at the tap, and on
    // the one whose composition was ended.
    const { activeBlock } = state;
    await activeBlock.editor?.finishComposition();
    act(activeBlock);
    // Read again, since inserting a table makes the text below it active. That one may have no
    // editor yet, and then its field takes the focus once it has one.
    state.activeBlock.editor?.focus();
  };
  return (
    <Pressable
      className={styles.tool}
      label={l10n(label)}
      tooltip={l10n(label)}
      aria-pressed={isOn}
      onTap={() => void use()}
    >
      {children}
    </Pressable>
  );
}
