import type { KeyboardEvent } from "react";
import type { Modal } from "./Modal.ts";
import type { Overlay } from "./Overlay.ts";

/**
 * What has the keyboard, then what can have it around that, which may outlive it. In a layer, what had it before the
 * layer follows.
 */
export function focusTrail(overlay: Overlay, focused = document.activeElement): readonly Element[] {
  const elements: Element[] = [];
  for (let at = focused; at; at = at.parentElement?.closest("[tabindex]") ?? null) elements.push(at);
  const layer = overlay.modals.find((modal) => focused?.closest(`[data-modal="${modal.key}"]`));
  return [...elements, ...(layer?.openers ?? [])];
}

/** What had the keyboard is gone, or can't be reached any more. */
export function isFocusLost(): boolean {
  const focused = document.activeElement;
  return focused === null || focused === document.body || focused.closest("[inert]") !== null;
}

/** Gives the keyboard to the first of these that is still there. The browser judges whether to mark it, unless it is told. */
export function giveFocusTo(elements: readonly Element[], focusVisible?: boolean): void {
  const element = elements.find(
    (element) => element.isConnected && element !== document.body && !element.closest("[inert]"),
  );
  ((element as HTMLElement | undefined) ?? whereToGoOn())?.focus({ preventScroll: true, focusVisible });
}

/** Gives the keyboard to the layer, unless something in it took it already. */
export function takeFocus(layer: HTMLElement, frame: HTMLElement): void {
  if (!layer.contains(document.activeElement)) frame.focus({ preventScroll: true });
}

/** Gives the keyboard back to what had it before the layer opened. */
export function giveBackFocus(modal: Modal, layer: HTMLElement): void {
  const focused = document.activeElement;
  if (focused && focused !== document.body && !layer.contains(focused)) return;
  giveFocusTo(modal.openers);
}

/** For what was there before anything else: where one types next, or else the list that one came for. */
function whereToGoOn(): HTMLElement | undefined {
  const elements = document.querySelectorAll<HTMLElement>("[data-autofocus], [role=listbox][tabindex='0']");
  return [...elements].find((element) => !element.closest("[inert]"));
}

const focusable = "a[href], button, input, select, textarea, [tabindex], [contenteditable]";

/** What the Tab key leads to within an element. */
export function tabStops(element: Element): readonly HTMLElement[] {
  return [...element.querySelectorAll<HTMLElement>(focusable)].filter(
    (stop) => stop.tabIndex >= 0 && !stop.matches(":disabled, [inert] *") && stop.checkVisibility(),
  );
}

/** The Tab key goes round inside the layer. */
export function keepTabInside(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== "Tab" || event.defaultPrevented) return;
  const targets = tabStops(event.currentTarget);
  const first = targets[0];
  const last = targets.at(-1);
  const focused = document.activeElement;
  const isInside = targets.includes(focused as HTMLElement);
  if (!first || !last) event.preventDefault();
  else if (event.shiftKey && (focused === first || !isInside)) {
    event.preventDefault();
    last.focus();
  } else if (!event.shiftKey && (focused === last || !isInside)) {
    event.preventDefault();
    first.focus();
  }
}
