/** Rings around what has the keyboard show from the first key on, and are gone while a finger or the mouse is used. */
export function followPointer(): void {
  const mark = (isInUse: boolean) => document.documentElement.toggleAttribute("data-pointer", isInUse);
  mark(true);
  window.addEventListener("pointerdown", () => mark(true), true);
  window.addEventListener("keydown", () => mark(false), true);
}
