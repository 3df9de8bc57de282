import { FrostedSurface } from "../../../components/frosted/FrostedSurface.tsx";
import { showModal } from "../../../components/overlay/Modal.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import { type ComposedText, emptyText } from "../../model/records/TextEntityInput.ts";
import styles from "./RichTextComposerView.module.css";
import { RichTextComposerView } from "./RichTextComposerView.tsx";

export interface RichTextComposerOptions {
  readonly initialText?: ComposedText;
  readonly title?: TextKey;
  readonly submitText?: TextKey;
  readonly hintText?: TextKey;
  /** Pictures and videos can be added. */
  readonly allowMedia?: boolean;
  /** How many characters the text may have. */
  readonly maxLength?: number;
  /** Told of every change, to keep what isn't finished. */
  readonly onChange?: (text: ComposedText) => void;
  /** Takes the result while the sheet is open. When it gives false, everything stays there. */
  readonly accept?: (result: RichTextComposerResult) => Promise<boolean>;
}

export interface RichTextComposerResult extends ComposedText {
  /** Paths of the pictures and videos, which are temporary files. */
  readonly media: readonly string[];
}

/** Lets the user write a long post, with tables. Undefined when they thought better of it. */
export function showRichTextComposerSheet(
  options: RichTextComposerOptions = {},
): Promise<RichTextComposerResult | undefined> {
  const { initialText = emptyText, title = "topicChatShare" } = options;
  return showModal<RichTextComposerResult>(
    "sheet",
    (close) => (
      <FrostedSurface blur="thick" cornerRadius="18px 18px 0 0" border shadow className={styles.sheet}>
        <RichTextComposerView {...options} initialText={initialText} title={title} onClose={close} />
      </FrostedSurface>
    ),
    { isTall: true, isDismissible: false, label: AppStrings.t(title) },
  );
}
