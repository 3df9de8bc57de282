import type { MouseEvent } from "react";
import { copyText } from "../../../components/copyText.ts";

/** Whether a click in the element only ended the selecting of its text. */
export function isSelectingText(element: Element): boolean {
  const selection = getSelection();
  return selection?.isCollapsed === false && selection.containsNode(element, true);
}

/** Whether the element stands in a message whose text stays where it is. */
export function isProtected(element: Element): boolean {
  return element.closest("[data-protected]") !== null;
}

/** Copies at a click that nothing around it is to take for its own. */
export function copyOnTap(text: string): (event: MouseEvent) => void {
  return (event) => {
    event.stopPropagation();
    if (!isProtected(event.currentTarget) && !isSelectingText(event.currentTarget)) void copyText(text);
  };
}
