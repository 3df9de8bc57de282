/** A key that follows another within this time was on its way before anybody saw what that one did. */
const typingMs = 500;
/** These lead to something else on purpose. */
const leading = /^(Tab|Arrow|Page|Home|End|Escape|F\d|Shift|Control|Alt|Meta)/;

/** One thing for whoever aims at it, whatever is drawn in it. */
const things = "a, button, input, textarea, select, label, summary, [role], [contenteditable]";

const buttons = "button, a, [role=button]";
/** What a space is written into. */
const fields = "input:not([type=checkbox], [type=radio]), textarea, [contenteditable]";

interface Press {
  readonly path: readonly EventTarget[];
  readonly thing: Element | null;
  /**
   * What a button says it does: the same one may say something else by the second click. Where only a number or a sign
   * changes, such as a speed, one goes on clicking.
   */
  readonly name: string;
}

/**
 * A press and its click, and both clicks of a double click, belong to what was there when they began: not to a layer that
 * the first one opened, nor to what it brought under the pointer. The same holds for Enter and the space bar, held or
 * pressed twice. One place keeps such presses from everything in the window.
 */
function keepForeignPresses(window: Window): void {
  let press: Press | null = null;
  let typed: Press | null = null;
  let keyTime = 0;
  let first: Press | null = null;
  let isForeign = false;
  const stop = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
  };
  window.addEventListener(
    "pointerdown",
    (event) => {
      press = pressOf(event);
      typed = null;
    },
    true,
  );
  window.addEventListener(
    "click",
    (event) => {
      const clicked = press;
      press = null;
      // A key, a screen reader or a label clicks without a pointer.
      if (!clicked || event.detail === 0) return;
      if (event.detail === 1) first = clicked;
      isForeign = !clicked.path.includes(event.target!) || isOther(clicked, first);
      if (isForeign) stop(event);
    },
    true,
  );
  window.addEventListener("dblclick", (event) => isForeign && stop(event), true);

  // A key that presses belongs to whoever had the keys just before it, unless one of them leads elsewhere.
  const onKeyDown = (event: KeyboardEvent) => {
    const next = pressOf(event);
    const isFast = event.repeat || event.timeStamp - keyTime < typingMs;
    if (pressesSomething(event) && isFast && isOther(next, typed)) stop(event);
    else typed = leading.test(event.key) ? null : next;
    if (!event.repeat) keyTime = event.timeStamp;
  };
  window.addEventListener("keydown", onKeyDown, true);
  // Words also come without keys.
  const onInput = (event: Event) => {
    typed = pressOf(event);
  };
  window.addEventListener("input", onInput, true);
}

function pressOf(event: Event): Press {
  const thing = event.target instanceof Element ? event.target.closest(things) : null;
  const name = thing?.matches(buttons) ? (thing.ariaLabel ?? thing.textContent) : "";
  return { path: event.composedPath(), thing, name: name.replace(/[\p{N}\p{P}\p{Sm}\s]/gu, "") };
}

function isOther(press: Press, first: Press | null): boolean {
  return first !== null && (press.thing !== first.thing || press.name !== first.name);
}

function pressesSomething({ key, isComposing, repeat, target }: KeyboardEvent): boolean {
  if (key === " ") return repeat || !(target instanceof Element && target.closest(fields));
  return key === "Enter" && !isComposing;
}

if (globalThis.window) keepForeignPresses(window);
