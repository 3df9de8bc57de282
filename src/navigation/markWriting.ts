let count = 0;
let field: EventTarget | null = null;

globalThis.addEventListener?.(
  "input",
  (event) => {
    // Sliders and switches have plain events.
    if (!(event instanceof InputEvent)) return;
    count += 1;
    field = event.target;
  },
  { capture: true },
);

/** Tells later whether the user has written something since, in a field that still has the keyboard. */
export function markWriting(): () => boolean {
  const before = count;
  return () => count > before && field === document.activeElement;
}
