/** Browsers give every key that an input method has taken this code. Some no longer call it a part of the composition. */
const takenKeyCode = 229;

/**
 * While somebody composes characters, Enter, Escape, digits and arrows choose what will be written. Nothing in the window
 * hears of such a key, but for what listens to the window itself to know that its user is there. False for all other keys.
 */
export function leaveToInputMethod(event: KeyboardEvent): boolean {
  if (!event.isComposing && event.keyCode !== takenKeyCode) return false;
  event.stopPropagation();
  // Browsers empty a search field with it, whoever has taken it.
  if (event.key === "Escape") event.preventDefault();
  return true;
}
