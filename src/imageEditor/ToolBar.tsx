/*
 * Lets the user choose a tool, set the width of its line and take back the last text or stroke. It
 * holds no state of its own: taps and the slider call the editor, whose notifications bring the
 * new values back through selectors.
 */
import { classNames } from "../base/classNames.ts";
import { useSelector } from "../base/useSelector.ts";
import { IconButton } from "../components/controls/IconButton.tsx";
import { AppIcon, type AppIconName } from "../components/icons/AppIcon.tsx";
import { Pressable } from "../components/pressable/Pressable.tsx";
import type { TextKey } from "../l10n/texts/defineTexts.ts";
import { useL10n } from "../l10n/useL10n.ts";
import text from "../theme/text.module.css";
import type { EditTool, ImageEditor } from "./ImageEditor.ts";
import styles from "./ToolBar.module.css";

/**
 * The order of the keys is that of the buttons, and the type demands an entry for each `EditTool`.
 */
const tools: Readonly<Record<EditTool, { readonly icon: AppIconName; readonly label: TextKey }>> = {
  crop: { icon: "crop", label: "imageEditCrop" },
  mask: { icon: "eyeOff", label: "imageEditObscure" },
  draw: { icon: "brush", label: "imageEditBrush" },
  text: { icon: "cursorText", label: "imageEditTextTool" },
};

/**
 * In pixels of the screen, like the editor's `widths`, whose starting values of 34 and 8 lie
 * within.
 */
const ranges = { mask: { min: 18, max: 72 }, draw: { min: 3, max: 24 } };

export function ToolBar({ editor }: { editor: ImageEditor }) {
  const { l10n } = useL10n();
  const chosen = useSelector(editor, (model) => model.tool);
  const canUndo = useSelector(editor, (model) => model.canUndo);
  // An avatar can only be cropped. `Object.keys` is typed as plain strings, hence the cast.
  const offered = editor.isAvatar ? (["crop"] as const) : (Object.keys(tools) as EditTool[]);
  return (
    <>
      {!editor.isAvatar && (
        <div className={styles.width}>
          {(chosen === "mask" || chosen === "draw") && <WidthSlider editor={editor} tool={chosen} />}
        </div>
      )}
      <div className={styles.bar}>
        {offered.map((tool) => (
          <Pressable
            key={tool}
            className={classNames(styles.tool, text.caption)}
            aria-pressed={tool === chosen}
            onTap={() => editor.choose(tool)}
          >
            <AppIcon icon={tools[tool].icon} size={24} />
            {l10n(tools[tool].label)}
          </Pressable>
        ))}
        <IconButton
          icon="undo"
          label={l10n("imageEditUndo")}
          className={styles.undo}
          disabled={!canUndo}
          onTap={() => editor.undo()}
        />
      </div>
    </>
  );
}

function WidthSlider({ editor, tool }: { editor: ImageEditor; tool: "mask" | "draw" }) {
  const { l10n } = useL10n();
  // The number is selected, not `widths`, which is changed in place and stays the same object. A
  // new width counts from the next stroke on, since a begun one carries its own.
  const width = useSelector(editor, (model) => model.widths[tool]);
  return (
    <>
      <AppIcon icon={tools[tool].icon} size={16} />
      <input
        type="range"
        {...ranges[tool]}
        value={width}
        aria-label={l10n("imageEditLineWidth")}
        onChange={(event) => editor.setWidth(tool, event.currentTarget.valueAsNumber)}
      />
    </>
  );
}
