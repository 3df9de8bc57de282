import { type Ref, useImperativeHandle, useRef } from "react";
import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { AppIcon } from "../icons/AppIcon.tsx";
import { Pressable } from "../pressable/Pressable.tsx";
import { FrostedPill } from "./FrostedPill.tsx";
import styles from "./SearchPill.module.css";

interface SearchFieldProps {
  value: string;
  onChange: (value: string) => void;
  /** Key or text. */
  placeholder?: string;
  /** The Enter key. */
  onSubmit?: () => void;
  className?: string;
  ref?: Ref<HTMLInputElement>;
}

/** A one-line field to search in, with a button that empties it. */
export function SearchField(props: SearchFieldProps) {
  const { value, onChange, placeholder = "topicChatSearch", onSubmit, className, ref } = props;
  const { l10n } = useL10n();
  const input = useRef<HTMLInputElement>(null);
  useImperativeHandle(ref, () => input.current!);
  return (
    <FrostedPill className={classNames(styles.pill, text.callout, className)}>
      <AppIcon icon="search" size={16} />
      <input
        ref={input}
        type="search"
        className={styles.input}
        value={value}
        placeholder={l10n(placeholder)}
        aria-label={l10n(placeholder)}
        autoComplete="off"
        spellCheck={false}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={(event) => event.key === "Enter" && !event.nativeEvent.isComposing && onSubmit?.()}
      />
      {value !== "" && (
        <Pressable
          className={styles.clear}
          label={l10n("musicPlayerClear")}
          onTap={() => {
            onChange("");
            input.current?.focus();
          }}
        >
          <AppIcon icon="closeCircleSolid" size={16} />
        </Pressable>
      )}
    </FrostedPill>
  );
}
