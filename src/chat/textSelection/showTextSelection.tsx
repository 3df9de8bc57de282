import { useLayoutEffect, useRef } from "react";
import { SheetHandle } from "../../components/overlay/SheetHandle.tsx";
import { showAdaptiveSheet } from "../../components/overlay/showAdaptiveSheet.tsx";
import { AppStrings } from "../../l10n/AppStrings.ts";
import styles from "./showTextSelection.module.css";

/** Shows a text large, all of it selected, so that any part of it can be copied. */
export async function showTextSelection(text: string): Promise<void> {
  if (text === "") return;
  const label = AppStrings.t("messageActionSelectText");
  await showAdaptiveSheet(() => <SelectableText text={text} label={label} />, { isTall: true, label });
}

function SelectableText({ text, label }: { text: string; label: string }) {
  const field = useRef<HTMLTextAreaElement>(null);
  useLayoutEffect(() => {
    // The sheet takes the keyboard once it is there.
    const frame = requestAnimationFrame(() => {
      field.current?.focus({ preventScroll: true });
      field.current?.select();
    });
    return () => cancelAnimationFrame(frame);
  }, []);
  return (
    <div className={styles.sheet}>
      <SheetHandle />
      <textarea
        autoComplete="off"
        ref={field}
        className={styles.text}
        dir="auto"
        readOnly
        value={text}
        aria-label={label}
      />
    </div>
  );
}
