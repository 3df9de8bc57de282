import type { ComponentProps } from "react";
import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { goOnWithEnter } from "./goOnWithEnter.ts";
import { hintRoom } from "./hintRoom.ts";
import styles from "./TextField.module.css";
import { useTypedText } from "./useTypedText.ts";

interface TextFieldProps extends Omit<ComponentProps<"input">, "onChange" | "value"> {
  value: string;
  onChange: (value: string) => void;
  /** Key or text; also the field's name when it has no label. */
  placeholder?: string;
  /** The Enter key, when no other field of the form follows. */
  onSubmit?: () => void;
}

/** A one-line text field without a frame: cards and rows give it one. */
export function TextField(props: TextFieldProps) {
  const { value, onChange, maxLength, placeholder, onSubmit, className, ...rest } = props;
  const { l10n } = useL10n();
  const typed = useTypedText({ value, onChange, maxLength });
  const hint = placeholder === undefined ? undefined : l10n(placeholder);
  return (
    <input
      autoComplete="off"
      dir="auto"
      aria-label={hint}
      {...rest}
      data-autofocus={rest.autoFocus || undefined}
      className={classNames(styles.field, text.body, className)}
      style={hintRoom(hint)}
      placeholder={hint}
      {...typed}
      onBlur={(event) => {
        typed.onBlur(event);
        rest.onBlur?.(event);
      }}
      onKeyDown={(event) => goOnWithEnter(event, onSubmit)}
    />
  );
}
