/*
 * Shows a code in separate boxes while one real input above them takes the typing, pasting and
 * autofill. The parent owns the code: changes leave through `onChange` and come back as `code`.
 * The boxes are hidden from screen readers, which get the labelled input instead.
 */
import { useEffect, useRef, useState } from "react";
import { classNames } from "../../../base/classNames.ts";
import { useTypedText } from "../../../components/controls/useTypedText.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import text from "../../../theme/text.module.css";
import styles from "./VerificationCodeInput.module.css";

interface VerificationCodeInputProps {
  code: string;
  /**
   * Nothing here cuts `code` to this length; it sets the boxes, the counter and the check for a
   * full code.
   */
  length: number;
  isNumeric: boolean;
  isEnabled: boolean;
  onChange: (code: string) => void;
}

/** One box for each character, drawn under a field that can't be seen but takes all input. */
export function VerificationCodeInput(props: VerificationCodeInputProps) {
  const { code, length, isNumeric, isEnabled, onChange } = props;
  const { l10n } = useL10n();
  // A length of 0 gives 4 boxes, 5 gives 5 and 12 gives 8; in the last case the ninth character
  // brings up the counter, "9/12".
  const count = Math.min(Math.max(length, 4), 8);
  // A full code keeps the last box active: with 5 boxes and 5 characters this is 4.
  const active = Math.min(count - 1, code.length);
  const field = useRef<HTMLInputElement>(null);
  const [isSelected, setIsSelected] = useState(false);
  const typed = useTypedText({ value: code, onChange });
  const isSubmitted = !isEnabled && code.length === length;
  // If it's wrong, the right one takes its place, also before Telegram has said so.
  useEffect(() => {
    if (isSubmitted) field.current?.select();
  }, [isSubmitted]);
  return (
    <div className={styles.input}>
      <div className={styles.boxes} aria-hidden>
        {Array.from({ length: count }, (_, index) => (
          <span
            key={index}
            className={classNames(styles.box, isEnabled && (isSelected || index === active) && styles.active)}
          >
            {code[index]}
          </span>
        ))}
      </div>
      {count < length && code.length > count && (
        <span className={classNames(styles.counter, text.caption)}>
          {code.length}/{length}
        </span>
      )}
      <input
        ref={field}
        className={styles.field}
        type="text"
        inputMode={isNumeric ? "numeric" : "text"}
        autoComplete="one-time-code"
        // biome-ignore lint/a11y/noAutofocus: nothing else is to be done in this step
        autoFocus
        autoCorrect="off"
        autoCapitalize="off"
        spellCheck={false}
        aria-label={l10n("loginVerificationCode")}
        {...typed}
        onSelect={({ currentTarget: { selectionStart, selectionEnd } }) =>
          setIsSelected(selectionStart !== selectionEnd)
        }
      />
    </div>
  );
}
