import { useLayoutEffect, useRef, useState } from "react";
import { createPortal } from "react-dom";
import { useSelector } from "../../../base/useSelector.ts";
import { hintRoom } from "../../../components/controls/hintRoom.ts";
import { CustomEmojiView } from "../../../stickers/emoji/CustomEmojiView.tsx";
import type { FileTaker } from "../attachments/files/FileTaker.ts";
import type { EmojiTextEditingController } from "../text/EmojiTextEditingController.ts";
import { ComposerEditor } from "./ComposerEditor.ts";
import styles from "./ComposerField.module.css";
import { InlineEmoji } from "./InlineEmoji.ts";

interface ComposerFieldProps {
  controller: EmojiTextEditingController;
  /** Shown while there is no text, and read out. */
  hint: string;
  /** False where another part of the same text is there already. */
  showsHint?: boolean;
  /** The Enter key, which begins a line without this. */
  onSubmit?: () => void;
  onFocus?: () => void;
  /** Gives the editor while it is on screen. */
  onEditor?: (editor: ComposerEditor | null) => void;
  /** Takes files that are pasted or dropped here. */
  fileTaker?: FileTaker;
}

/** A text field with formatting and custom emoji that grows up to four lines. */
export function ComposerField(props: ComposerFieldProps) {
  const { controller, hint, showsHint = true, onSubmit, onFocus, onEditor, fileTaker } = props;
  const holder = useRef<HTMLDivElement>(null);
  const [emoji] = useState(() => new InlineEmoji());
  const [editor, setEditor] = useState<ComposerEditor | null>(null);
  const handlers = useRef({ onSubmit, onFocus, onEditor });
  useLayoutEffect(() => {
    handlers.current = { onSubmit, onFocus, onEditor };
  });
  useLayoutEffect(() => {
    const created = new ComposerEditor(holder.current!, {
      controller,
      emoji,
      submit: () => handlers.current.onSubmit,
      onFocus: () => handlers.current.onFocus?.(),
      fileTaker,
    });
    setEditor(created);
    handlers.current.onEditor?.(created);
    return () => {
      handlers.current.onEditor?.(null);
      created.dispose();
    };
  }, [controller, emoji, fileTaker]);
  useLayoutEffect(() => {
    editor?.view.contentDOM.setAttribute("aria-label", hint);
  }, [editor, hint]);

  const isEmpty = useSelector(controller, ({ text }) => text === "");
  const slots = useSelector(emoji, ({ value }) => value);
  return (
    <div ref={holder} className={styles.field}>
      {isEmpty && showsHint && (
        <div className={styles.hint} aria-hidden dir="auto">
          <span style={hintRoom(hint)}>{hint}</span>
        </div>
      )}
      {[...slots].map(
        ([
          slot,
          {
            emoji: { id, fallback },
            key,
          },
        ]) =>
          createPortal(
            <span className={styles.emoji} role="img" aria-label={fallback}>
              <CustomEmojiView customEmojiId={id} size={22} />
            </span>,
            slot,
            key,
          ),
      )}
    </div>
  );
}
