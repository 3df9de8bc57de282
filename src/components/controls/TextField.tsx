import type { ComponentProps } from "react";
import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { goOnWithEnter } from "./goOnWithEnter.ts";
import { hintRoom } from "./hintRoom.ts";
import styles from "./TextField.module.css";

interface TextFieldProps extends Omit<ComponentProps<"input">, "onChange" | "value"> {
  value: string;
  onChange: (value: string) => void;
  /** Key or text; also the field's name when it has no label. */
  placeholder?: string;
  /** The Enter key, when no other field of the form follows. */
  onSubmit?: () => void;
}

/** A one-line text field without a frame: cards and rows give it one. */
export function TextField({ value, onChange, placeholder, onSubmit, className, ...rest }: TextFieldProps) {
  const { l10n } = useL10n();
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
      value={value}
      placeholder={hint}
      onChange={(event) => onChange(event.target.value)}
      onKeyDown={(event) => goOnWithEnter(event, onSubmit)}
    />
  );
}
