const targets = "a, button, label, summary, [role=button], [role=link], [role=option], [role=checkbox]";

/**
 * What is pressed as a whole where an event happened. It stays while what is drawn in it becomes something else, such as a
 * picture that has just come.
 */
export function pressTarget(at: EventTarget | null): Element | null {
  return at instanceof Element ? at.closest(targets) : null;
}
