import { useEffect, useEffectEvent } from "react";
import { commandKey } from "../../base/commandKey.ts";

/**
 * Whoever types or pastes while no field has the keyboard means the one that the page is for: a click on a picture or
 * a button has taken the keyboard along. The browser gives the key to the field that has it by then.
 */
export function useTypingAnywhere(field: () => HTMLElement | null | undefined): void {
  const onKey = useEffectEvent((event: KeyboardEvent) => {
    // Another page's field may have taken it just now.
    if (event.defaultPrevented || !isWriting(event) || isField(document.activeElement as HTMLElement)) return;
    const element = field();
    // What is covered doesn't listen.
    if (element && !element.closest("[inert], [hidden]")) element.focus();
  });
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKey(event);
    document.addEventListener("keydown", listener);
    return () => document.removeEventListener("keydown", listener);
  }, []);
}

function isWriting(event: KeyboardEvent): boolean {
  const isCommand = (event.ctrlKey || event.metaKey) && !event.getModifierState("AltGraph");
  if (isCommand) return commandKey(event) === "v";
  // A blank presses buttons.
  return event.key.length === 1 && event.key !== " " && !event.altKey;
}

function isField(element: HTMLElement): boolean {
  return element.isContentEditable || element.matches("input, textarea, select, iframe");
}
