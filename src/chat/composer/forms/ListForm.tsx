import { Fragment, useRef } from "react";
import { flushSync } from "react-dom";
import { goOnWithEnter } from "../../../components/controls/goOnWithEnter.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { startAtEnd } from "../../../components/controls/startAtEnd.ts";
import { TextField } from "../../../components/controls/TextField.tsx";
import { HeaderAction } from "../../../components/HeaderAction.tsx";
import { AppIcon, type AppIconName } from "../../../components/icons/AppIcon.tsx";
import { useDialogAction } from "../../../components/overlay/useDialogAction.ts";
import { DesktopClickable } from "../../../components/pressable/DesktopClickable.tsx";
import { InsetDivider } from "../../../components/settings/InsetDivider.tsx";
import { SettingsCard } from "../../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../../components/settings/SettingsPage.tsx";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { ListFormInput } from "../../../navigation/Pages.ts";
import { useLeaving } from "../../../navigation/useLeaving.ts";
import { useClosePage, usePageState } from "../../../navigation/usePage.ts";
import type { ListContent } from "../../model/writing/FormContents.ts";
import { excessOf } from "../text/excessOf.ts";
import styles from "./ListForm.module.css";

interface ListFormProps extends ListFormInput {
  title: TextKey;
  /** What stands over the list. */
  heading: { readonly hint: TextKey; readonly maxLength: number; readonly isMultiline?: boolean };
  entry: {
    readonly hint: TextKey;
    readonly add: TextKey;
    readonly maxLength: number;
    readonly icon?: AppIconName;
  };
  /** How many entries there must be … */
  least: number;
  /** … and may be. */
  most: number;
  note: TextKey;
}

interface Entry {
  readonly id: number;
  readonly text: string;
}

interface List {
  readonly headingText: string;
  readonly entries: readonly Entry[];
}

function listOf(content: ListContent | undefined, least: number): List {
  const { heading = "", entries = [] } = content ?? {};
  const count = Math.max(least, entries.length);
  return {
    headingText: heading,
    entries: Array.from({ length: count }, (_, id) => ({ id, text: entries[id] ?? "" })),
  };
}

/** Undefined when there is nothing but blanks. */
function contentOf({ headingText, entries }: List): ListContent | undefined {
  const texts = entries.map(({ text }) => text);
  const isWritten = [headingText, ...texts].some((text) => text.trim() !== "");
  return isWritten ? { heading: headingText, entries: texts } : undefined;
}

/** A page on which somebody writes a list to be sent. */
export function ListForm(props: ListFormProps) {
  const { title, heading, entry, least, most, note, form, onSubmit } = props;
  const { l10n, t } = useL10n();
  const close = useClosePage();
  const [{ headingText, entries }, setList] = usePageState("list", () => listOf(form.content, least));
  const filled = entries.map(({ text }) => text.trim()).filter((text) => text !== "");
  const isValid =
    headingText.trim() !== "" &&
    filled.length >= least &&
    excessOf(headingText, heading.maxLength) === 0 &&
    filled.every((text) => excessOf(text, entry.maxLength) === 0);
  const { isBusy, run } = useDialogAction(() => onSubmit(headingText.trim(), filled), close);
  const leave = () => {
    form.keep(undefined);
    close();
  };
  // Until TDLib has taken it or refused it, which takes a moment at most, it is nobody's.
  useLeaving({ isBusy, isWritten: () => contentOf({ headingText, entries }) !== undefined, onLeave: leave });

  const write = (list: Partial<List>) => {
    const next = { headingText, entries, ...list };
    setList(next);
    form.keep(contentOf(next));
  };
  const setHeadingText = (text: string) => write({ headingText: text });
  const setEntries = (next: readonly Entry[]) => write({ entries: next });
  const change = (id: number, text: string) =>
    setEntries(entries.map((one) => (one.id === id ? { id, text } : one)));
  const add = () =>
    setEntries([...entries, { id: Math.max(least, ...entries.map(({ id }) => id + 1)), text: "" }]);
  const list = useRef<HTMLDivElement>(null);
  const fields = () => list.current!.querySelectorAll("input");
  const remove = (index: number) => {
    flushSync(() => setEntries(entries.toSpliced(index, 1)));
    // The button that had the keyboard is gone.
    fields()[Math.min(index, entries.length - 2)]?.focus();
  };
  const goOnBelow = () => {
    if (!isBusy && entries.at(-1)!.text.trim() !== "" && entries.length < most) add();
  };
  return (
    <SettingsPage
      title={title}
      trailing={
        <HeaderAction label="composerSend" disabled={!isValid} isBusy={isBusy} onTap={() => run(undefined)} />
      }
    >
      <SettingsCard>
        <div className={styles.heading}>
          {heading.isMultiline ? (
            <textarea
              autoComplete="off"
              dir="auto"
              ref={startAtEnd}
              className={styles.question}
              // biome-ignore lint/a11y/noAutofocus: the page is there to write this
              autoFocus
              data-autofocus
              rows={1}
              value={headingText}
              readOnly={isBusy}
              placeholder={l10n(heading.hint)}
              aria-label={l10n(heading.hint)}
              onChange={(event) => setHeadingText(event.target.value)}
              // With Shift it begins a line.
              onKeyDown={(event) => event.shiftKey || goOnWithEnter(event)}
            />
          ) : (
            <TextField
              ref={startAtEnd}
              className={styles.field}
              autoFocus
              value={headingText}
              readOnly={isBusy}
              placeholder={heading.hint}
              onChange={setHeadingText}
            />
          )}
          <Excess text={headingText} most={heading.maxLength} />
        </div>
      </SettingsCard>
      <SettingsCard>
        <div ref={list}>
          {entries.map(({ id, text }, index) => (
            <Fragment key={id}>
              <div className={styles.entry}>
                {entry.icon && <AppIcon icon={entry.icon} size={18} color="var(--color-tertiary-label)" />}
                <div className={styles.column}>
                  <TextField
                    ref={startAtEnd}
                    className={styles.field}
                    autoFocus={id >= least}
                    value={text}
                    readOnly={isBusy}
                    placeholder={t(entry.hint, { value1: index + 1 })}
                    onChange={(value) => change(id, value)}
                    onSubmit={goOnBelow}
                  />
                  <Excess text={text} most={entry.maxLength} />
                </div>
                {entries.length > least && (
                  <IconButton
                    icon="minusCircle"
                    label={l10n("chatInfoRemove")}
                    disabled={isBusy}
                    size={20}
                    color="color-mix(in srgb, var(--tag-red) 80%, transparent)"
                    onTap={() => remove(index)}
                  />
                )}
              </div>
              <InsetDivider />
            </Fragment>
          ))}
        </div>
        <DesktopClickable className={styles.add} disabled={isBusy || entries.length >= most} onTap={add}>
          <AppIcon icon="plusCircle" size={20} />
          {l10n(entry.add)}
        </DesktopClickable>
      </SettingsCard>
      <p className={styles.note}>{t(note, { value1: most })}</p>
    </SettingsPage>
  );
}

/** Says while there is time that Telegram won't take the text. */
function Excess({ text, most }: { text: string; most: number }) {
  const { t } = useL10n();
  const count = excessOf(text, most);
  return (
    <div aria-live="polite">
      {count > 0 && <div className={styles.excess}>{t("composerTooLong", { value1: count })}</div>}
    </div>
  );
}
