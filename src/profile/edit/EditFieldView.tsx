/*
 * Edits one text on a page of its own and closes the page with the result. The draft lives in
 * useUnfinished, typing passes through useTypedText, which gets the limit and the cleaning, and
 * save trims what is there before it hands it over. A textarea serves for single lines too; there
 * line breaks are turned into spaces and Enter saves.
 */
import { useLayoutEffect, useRef } from "react";
import { classNames } from "../../base/classNames.ts";
import { goOnWithEnter } from "../../components/controls/goOnWithEnter.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { startAtEnd } from "../../components/controls/startAtEnd.ts";
import { useTypedText } from "../../components/controls/useTypedText.ts";
import { letterCount } from "../../components/controls/withinLimit.ts";
import { HeaderAction } from "../../components/HeaderAction.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { useClosePage } from "../../navigation/usePage.ts";
import { useUnfinished } from "../../navigation/useUnfinished.ts";
import text from "../../theme/text.module.css";
import styles from "./EditFieldView.module.css";

/** Edits one text and hands it back trimmed; the caller does something with it. */
export function EditFieldView(props: Pages["editField"]["input"]) {
  const { title, hint, prefix, isMultiline = false, maxLength, isVerbatim = false } = props;
  const { l10n } = useL10n();
  const close = useClosePage();
  const field = useRef<HTMLTextAreaElement>(null);
  const { value, change: setValue } = useUnfinished({ initial: props.text, kept: props.kept });
  // Runs before the first painting, so the caret isn't seen to jump. The empty list keeps it to
  // the opening of the page; later it would disturb the typing.
  useLayoutEffect(() => startAtEnd(field.current), []);
  const save = () => {
    const text = value.trim();
    // It may have been pasted with the text.
    close(prefix && text.startsWith(prefix) ? text.slice(prefix.length) : text);
  };
  // The limit counts with letterCount, as does the number under the field, so the two agree. For a
  // single line, a run of breaks becomes one space: "a\r\n\nb" turns into "a b".
  const typed = useTypedText({
    value,
    onChange: setValue,
    maxLength,
    count: letterCount,
    clean: isMultiline ? undefined : (text) => text.replaceAll(/[\r\n]+/g, " "),
  });
  return (
    <SettingsPage title={title} trailing={<HeaderAction label="accentColorPickerSave" onTap={save} />}>
      <SettingsCard>
        <div className={classNames(styles.row, text.bodyLarge)}>
          {prefix && <span className={styles.prefix}>{prefix}</span>}
          <textarea
            ref={field}
            className={styles.field}
            // biome-ignore lint/a11y/noAutofocus: the page is there for this field alone
            autoFocus
            data-autofocus
            rows={1}
            dir="auto"
            aria-label={l10n(title)}
            placeholder={hint && l10n(hint)}
            enterKeyHint={isMultiline ? "enter" : "done"}
            autoComplete="off"
            autoCorrect="off"
            autoCapitalize="none"
            spellCheck={!isVerbatim}
            {...typed}
            onKeyDown={isMultiline ? undefined : (event) => goOnWithEnter(event, save)}
          />
          {value !== "" && (
            <IconButton
              icon="closeCircleSolid"
              label={l10n("chatInfoClear")}
              onTap={() => {
                setValue("");
                // The tap may have moved the focus to the button, which also vanishes with the
                // text; this lets the user type on at once.
                field.current?.focus();
              }}
            />
          )}
        </div>
      </SettingsCard>
      {maxLength !== undefined && (
        <p className={classNames(styles.count, text.caption)}>
          {letterCount(value)}/{maxLength}
        </p>
      )}
    </SettingsPage>
  );
}
