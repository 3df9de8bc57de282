import { focusTrail, giveFocusTo, isFocusLost } from "./focus.ts";
import { appOverlay } from "./Overlay.ts";

/**
 * What has the keyboard may go away, or be switched off while it works: a button to try again, a vote. Then what it stood
 * in gets the keyboard, unless somebody else takes it. Without that, the next key would belong to nobody.
 */
function keepFocus(document: Document): void {
  document.addEventListener("focusout", ({ target, relatedTarget }) => {
    if (relatedTarget || !(target instanceof HTMLElement)) return;
    const around = focusTrail(appOverlay, target).slice(1);
    requestAnimationFrame(() => {
      if (isFocusLost() && !canHaveFocus(target)) giveFocusTo(around.filter(canHaveFocus));
    });
  });
}

function canHaveFocus(element: Element): boolean {
  return (
    element.isConnected && element.checkVisibility() && !element.matches(":disabled, [inert], [inert] *")
  );
}

if (typeof document !== "undefined") keepFocus(document);
