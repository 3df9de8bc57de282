import { type Ref, type RefObject, useImperativeHandle, useRef } from "react";
import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { hintRoom } from "../controls/hintRoom.ts";
import { AppIcon } from "../icons/AppIcon.tsx";
import { Pressable } from "../pressable/Pressable.tsx";
import type { RowKeys } from "../rows/VirtualRows.tsx";
import { FrostedPill } from "./FrostedPill.tsx";
import styles from "./SearchPill.module.css";

interface SearchFieldProps {
  value: string;
  onChange: (value: string) => void;
  /** Key or text. */
  placeholder?: string;
  /** The Enter key. */
  onSubmit?: () => void;
  /** The list below, through which its arrow keys walk. */
  keys?: RefObject<RowKeys | null>;
  className?: string;
  ref?: Ref<HTMLInputElement>;
}

/** A one-line field to search in, with a button that empties it. */
export function SearchField(props: SearchFieldProps) {
  const { value, onChange, placeholder = "topicChatSearch", onSubmit, keys, className, ref } = props;
  const { l10n } = useL10n();
  const input = useRef<HTMLInputElement>(null);
  useImperativeHandle(ref, () => input.current!);
  const change = (next: string) => {
    // What is typed may leave other rows, and Enter then means none of them yet.
    keys?.current?.reset();
    onChange(next);
  };
  return (
    <FrostedPill className={classNames(styles.pill, text.callout, className)}>
      <AppIcon icon="search" size={16} />
      <input
        ref={input}
        type="search"
        className={styles.input}
        style={hintRoom(l10n(placeholder))}
        value={value}
        placeholder={l10n(placeholder)}
        aria-label={l10n(placeholder)}
        aria-autocomplete={keys && "list"}
        autoComplete="off"
        dir="auto"
        spellCheck={false}
        onChange={(event) => change(event.target.value)}
        onKeyDown={(event) => {
          keys?.current?.onKeyDown(event);
          if (event.key === "Enter") onSubmit?.();
        }}
      />
      {value !== "" && (
        <Pressable
          className={styles.clear}
          label={l10n("musicPlayerClear")}
          onTap={() => {
            change("");
            input.current?.focus();
          }}
        >
          <AppIcon icon="closeCircleSolid" size={16} />
        </Pressable>
      )}
    </FrostedPill>
  );
}
