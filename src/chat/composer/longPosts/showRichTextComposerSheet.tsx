import { FrostedSurface } from "../../../components/frosted/FrostedSurface.tsx";
import { showModal } from "../../../components/overlay/Modal.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { MediaSendItem } from "../../model/records/MediaSendResult.ts";
import { type ComposedText, emptyText } from "../../model/records/TextEntityInput.ts";
import type { UnfinishedForm } from "../../model/writing/UnfinishedForm.ts";
import styles from "./RichTextComposerView.module.css";
import { RichTextComposerView } from "./RichTextComposerView.tsx";

export interface RichTextComposerOptions {
  readonly initialText?: ComposedText;
  /** What the user had made of it when they were interrupted. */
  readonly keptText?: ComposedText;
  readonly title?: TextKey;
  /** It changes a message, whose writer stays the same. */
  readonly isEdit?: boolean;
  readonly submitText?: TextKey;
  readonly hintText?: TextKey;
  /** Pictures and videos can be added. */
  readonly allowMedia?: boolean;
  /** How many characters the text may have. */
  readonly maxLength?: number;
  /** Where the pictures and videos wait when the page ends first. */
  readonly pictures?: UnfinishedForm<readonly string[]>;
  /** Told of every change, to keep what isn't finished. */
  readonly onChange?: (text: ComposedText) => void;
  /** The user threw away what they had written. */
  readonly onDiscard?: () => void;
  /** The conversation that it is for: the sheet closes with it. */
  readonly vm: ChatViewModel;
  /** Takes the result while the sheet is open. When it gives false, everything stays there. */
  readonly accept?: (result: RichTextComposerResult) => Promise<boolean>;
}

export interface RichTextComposerResult extends ComposedText {
  /** The pictures and videos, which are temporary files. */
  readonly media: readonly MediaSendItem[];
}

/**
 * Lets the user write a long post, with tables. Undefined when they thought better of it, or when they were led
 * elsewhere in the middle.
 */
export async function showRichTextComposerSheet(
  options: RichTextComposerOptions,
): Promise<RichTextComposerResult | undefined> {
  const { initialText = emptyText, title = "topicChatShare", vm } = options;
  const release = vm.occupy();
  const result = await showModal<RichTextComposerResult>(
    "sheet",
    (close) => (
      <FrostedSurface blur="thick" cornerRadius="18px 18px 0 0" border shadow className={styles.sheet}>
        <RichTextComposerView {...options} initialText={initialText} title={title} onClose={close} />
      </FrostedSurface>
    ),
    { isTall: true, isDraggable: false, label: AppStrings.t(title), owner: vm.resources },
  );
  release();
  return result;
}
