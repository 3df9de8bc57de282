import type { KeyboardEvent } from "react";

/** What holds the fields of one form. */
const forms = "[data-fields], form, [role=dialog], [data-presentation]";
const fields =
  "input:not([type=checkbox], [type=radio], [type=range], [type=search], [readonly]), textarea:not([readonly]), [role=textbox]";

/**
 * The Enter key in a field of one line leads to the next field of its form. In the last one it finishes the form;
 * without `finish` that is up to the browser.
 */
export function goOnWithEnter(event: KeyboardEvent<HTMLElement>, finish?: () => void): void {
  if (event.key !== "Enter") return;
  const { currentTarget: field } = event;
  const all = [...(field.closest(forms)?.querySelectorAll<HTMLElement>(fields) ?? [])];
  const next = all
    .slice(all.indexOf(field) + 1)
    .find((one) => !one.matches(":disabled") && one.checkVisibility());
  if (!next && !finish) return;
  // What gets the keyboard would be pressed by the same key.
  event.preventDefault();
  if (next) next.focus();
  else finish?.();
}
