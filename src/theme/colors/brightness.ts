import type { Disposable } from "../../base/Disposable.ts";
import type { AppearanceMode } from "../appearanceChoices.ts";
import type { Brightness } from "./AppColors.ts";

const darkSystem = () => matchMedia("(prefers-color-scheme: dark)");

export function brightnessOfMode(mode: AppearanceMode): Brightness {
  if (mode !== "system") return mode;
  return darkSystem().matches ? "dark" : "light";
}

export function listenToSystemBrightness(listener: () => void): Disposable {
  const query = darkSystem();
  query.addEventListener("change", listener);
  return { dispose: () => query.removeEventListener("change", listener) };
}

/**
 * The brightness in which an element is shown, for what a style sheet can't draw (a canvas, a map, a page
 * in a frame). Follows the nearest `data-theme`.
 */
export function brightnessAt(element: Element): Brightness {
  return scopeOf(element)?.getAttribute("data-theme") === "dark" ? "dark" : "light";
}

export function listenToBrightnessAt(element: Element, listener: () => void): Disposable {
  const observer = new MutationObserver(listener);
  const scope = scopeOf(element);
  if (scope) observer.observe(scope, { attributeFilter: ["data-theme"] });
  return { dispose: () => observer.disconnect() };
}

function scopeOf(element: Element): Element | null {
  return element.closest("[data-theme]");
}
