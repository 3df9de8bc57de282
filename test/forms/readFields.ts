/**
 * Takes a snapshot of the fields that can be filled in now, as plain values that can leave the
 * page. `readFields` skips what is hidden, covered or locked, and files value and place under the
 * same name, which the cursor repeats, so that one name leads through all three.
 */
export interface FieldsInPage {
  /** What each field says, by its name. */
  readonly values: Readonly<Record<string, string>>;
  /** Where each one is, for a mouse. */
  readonly places: Readonly<
    Record<string, { readonly x: number; readonly y: number; readonly kind: string }>
  >;
  /** The one with the keyboard, and its cursor. */
  readonly cursor: string;
}

/** Runs in the page: everything in which its user can type or choose now. */
export function readFields(): FieldsInPage {
  // Stands inside the function, as variables of the module don't come along into the page.
  const kinds =
    "input:not([type=search], [type=range], [type=file], [type=checkbox]), textarea, [contenteditable=true], " +
    "[role=spinbutton], [role=radio], [aria-multiselectable=true] [role=option]";
  // While such a layer is open, the fields beneath it don't count.
  const top = document.querySelector("[data-modal]:not([aria-hidden], [inert])") ?? document;
  const values: Record<string, string> = {};
  const places: Record<string, { x: number; y: number; kind: string }> = {};
  let cursor = "";
  for (const field of top.querySelectorAll<HTMLElement>(kinds)) {
    if (field.closest("[inert], [data-covered]") || !field.checkVisibility({ visibilityProperty: true }))
      continue;
    if (field.matches(":disabled, [readonly], [aria-disabled=true]")) continue;
    const label = field.getAttribute("aria-label") ?? field.getAttribute("placeholder") ?? field.textContent;
    let name = label;
    // Names must differ, or a later field would overwrite an earlier one: two labelled "Answer"
    // become "Answer" and "Answer 2".
    for (let count = 2; name in values; count++) name = `${label} ${count}`;
    const isInput = field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement;
    // The first that exists wins. An input still gives its `value`, and the mark is then only its
    // kind.
    const mark = ["aria-valuetext", "aria-checked", "aria-selected"].find((one) => field.hasAttribute(one));
    values[name] = isInput ? field.value : mark ? field.getAttribute(mark)! : field.textContent.trim();
    const { left, top: y, width, height } = field.getBoundingClientRect();
    const kind = mark ?? "text";
    places[name] = { x: left + width / 2, y: y + height / 2, kind };
    if (field === document.activeElement) cursor = isInput ? `${name} at ${field.selectionStart}` : name;
  }
  return { values, places, cursor };
}
