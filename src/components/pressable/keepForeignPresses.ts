import { leaveToInputMethod } from "./leaveToInputMethod.ts";
import { pressPause } from "./pressPause.ts";
import { pressTarget } from "./pressTarget.ts";

/** A key or a tap that follows another within this time was on its way before anybody saw what that one did. */
const hasteMs = 500;
/** Whoever is about to press a key has used another one just before, to get there or to write. */
const keysRestMs = 1500;
/** These lead to something else on purpose. */
const leading = /^(Tab|Arrow|Page|Home|End|Escape|F\d|Shift|Control|Alt|Meta)/;

/** One thing for whoever aims at it, whatever is drawn in it. */
const things = "a, button, input, textarea, select, label, summary, [role], [contenteditable]";

/** What a space is written into: a PIN has none. */
const fields = "input:not([type=checkbox], [type=radio], [inputmode=none]), textarea, [contenteditable]";

interface Press {
  readonly path: readonly EventTarget[];
  readonly target: Element | null;
  readonly thing: Element | null;
  /** Where the same button may do something else by the second click. Most are clicked on: speeds, arrows, reactions. */
  readonly deed: string | undefined;
  /** Something came or went by itself just before: nobody can have meant what is there now. */
  readonly isUnseen: boolean;
}

/**
 * A press and its click, and both clicks of a double click, belong to what was there when they began: not to a layer that
 * the first one opened, nor to what it brought under the pointer. The same holds for Enter and the space bar, held or
 * pressed twice. One place keeps such presses from everything in the window.
 */
function keepForeignPresses(window: Window): void {
  let press: Press | null = null;
  let typed: Press | null = null;
  let lastKey = "";
  let keyTime = 0;
  /** When a key was last used for anything but a press: then its user knows where they are. */
  let writingTime = 0;
  let first: Press | null = null;
  let firstTime = 0;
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
      // The browser may still scroll with it.
      if (press.isUnseen) event.stopPropagation();
    },
    true,
  );
  window.addEventListener("pointerup", (event) => press?.isUnseen && event.stopPropagation(), true);
  // The browser forgets the click when what lay under the pointer was drawn anew since the press.
  const onRelease = ({ button, detail, clientX, clientY, view }: MouseEvent) => {
    const released = press;
    if (!released || button !== 0) return;
    // By then the browser has clicked, if it does.
    setTimeout(() => {
      const at = document.elementFromPoint(clientX, clientY);
      const isForgotten = press === released && !(released.path[0] as Node).isConnected;
      if (!at || !isForgotten || !isDrawnAnew(released, at) || released.target?.matches(":disabled")) return;
      const click = { bubbles: true, cancelable: true, composed: true, detail, clientX, clientY, view };
      at.dispatchEvent(new PointerEvent("click", click));
    });
  };
  window.addEventListener("mouseup", onRelease, true);
  // The keyboard stays where it is, and no menu opens.
  window.addEventListener("mousedown", (event) => press?.isUnseen && stop(event), true);
  const onMenu = (event: MouseEvent) => {
    const isByKey = !(event as PointerEvent).pointerType;
    if (isByKey ? pressPause.isOn : press?.isUnseen) stop(event);
  };
  window.addEventListener("contextmenu", onMenu, true);
  window.addEventListener(
    "click",
    (event) => {
      const clicked = press;
      press = null;
      // A key, a screen reader or a label clicks without a pointer.
      if (!clicked || event.detail === 0) return;
      // Sooner than that, the browser takes a finger's second tap for a first one.
      const isSecond = clicked.thing === first?.thing && event.timeStamp - firstTime < hasteMs;
      if (event.detail === 1 && !isSecond) [first, firstTime] = [clicked, event.timeStamp];
      const isHit = clicked.path.includes(event.target!) || isDrawnAnew(clicked, event.target);
      // Its words may have changed while it was held.
      isForeign = clicked.isUnseen || !isHit || isOther({ ...clicked, deed: pressOf(event).deed }, first);
      if (isForeign) stop(event);
    },
    true,
  );
  window.addEventListener("dblclick", (event) => isForeign && stop(event), true);

  // A key that presses belongs to whoever had the keys just before it, unless one of them leads elsewhere.
  const onKeyDown = (event: KeyboardEvent) => {
    const next = pressOf(event);
    const isComposing = leaveToInputMethod(event);
    const isPress =
      !isComposing && (event.key === "Enter" || (event.key === " " && !next.thing?.matches(fields)));
    const isFast = event.repeat || event.timeStamp - keyTime < hasteMs;
    const mayStray =
      event.key === "Enter" ||
      typed?.thing?.matches(fields) ||
      (lastKey === " " && (event.repeat || !isNextBox(next, typed)));
    const { since } = pressPause;
    const isUnseen = since > writingTime && since - keyTime < keysRestMs;
    if (!isPress) writingTime = event.timeStamp;
    if (isPress && (isUnseen || (isFast && mayStray && isOther(next, typed)))) stop(event);
    else if (!isComposing && leading.test(event.key)) typed = null;
    // Words that go astray are still meant for their field.
    else if (isPress || next.thing?.matches(fields)) typed = next;
    lastKey = event.key;
    if (!event.repeat) keyTime = event.timeStamp;
  };
  window.addEventListener("keydown", onKeyDown, true);
  // Words also come without keys.
  const onInput = (event: Event) => {
    typed = pressOf(event);
    writingTime = event.timeStamp;
  };
  window.addEventListener("input", onInput, true);
}

function pressOf(event: Event): Press {
  const thing = event.target instanceof Element ? event.target.closest(things) : null;
  const { deed } = (thing as HTMLElement | null)?.dataset ?? {};
  const target = pressTarget(event.target);
  return { path: event.composedPath(), target, thing, deed, isUnseen: pressPause.isOn };
}

/** What is there now is in the same thing as what was pressed. */
function isDrawnAnew({ target }: Press, at: EventTarget | null): boolean {
  return target !== null && pressTarget(at) === target;
}

function isOther(press: Press, first: Press | null): boolean {
  return first !== null && (press.thing !== first.thing || press.deed !== first.deed);
}

/** Spaces tick one box after the other. */
function isNextBox({ thing }: Press, last: Press | null): boolean {
  return last?.thing !== thing && last?.thing?.isConnected === true && !last.thing.closest("[inert]");
}

if (globalThis.window) keepForeignPresses(window);
