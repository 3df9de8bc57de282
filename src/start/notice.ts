/*
 * Builds messages straight from DOM elements, for moments when the program's own views may not be
 * there. A notice and a strip each replace the one of their kind, and both take theme and brand
 * colour from the last look that was kept, so no settings are needed.
 */
import "../theme/fonts/bundledFonts.ts";
import "../theme/theme.css";
import { brandProperties } from "../theme/colors/brandShades.ts";
import { brightnessOfMode } from "../theme/colors/brightness.ts";
import { installColorStyleSheet } from "../theme/colors/colorStyleSheet.ts";
import { lastLook } from "./LastLook.ts";
import styles from "./notice.module.css";

/** Covers the page with a sentence, and at most one thing to do about it. Works without any other view. */
export function showNotice(text: string, action?: { label: string; run: () => void }): void {
  document.querySelector(`.${styles.backdrop}`)?.remove();
  const box = element("div", styles.box, element("p", "", text));
  if (action) {
    const button = element("button", "", action.label);
    button.onclick = action.run;
    box.append(button);
  }
  const backdrop = element("div", styles.backdrop, box);
  backdrop.role = "alert";
  dress(backdrop);
  document.body.append(backdrop);
  // Works only once the backdrop is in the document, as a detached button can't take the focus.
  // Without an action there is no button, and nothing happens.
  backdrop.querySelector("button")?.focus();
}

/** A line above the program, which goes on. An empty text takes it away. */
export function showStrip(text: string): void {
  document.querySelector(`.${styles.strip}`)?.remove();
  if (text === "") return;
  const strip = element("div", styles.strip, text);
  strip.role = "alert";
  dress(strip);
  document.body.append(strip);
}

/**
 * The look is read at this moment and set on the element itself, so a look that is kept later
 * doesn't reach a message already shown.
 */
function dress(shown: HTMLElement): void {
  const { mode, brandColor } = lastLook();
  installColorStyleSheet();
  shown.dataset.theme = brightnessOfMode(mode);
  for (const [name, value] of Object.entries(brandProperties(brandColor)))
    shown.style.setProperty(name, value);
}

function element<K extends keyof HTMLElementTagNameMap>(
  name: K,
  className: string | undefined,
  ...content: (Node | string)[]
): HTMLElementTagNameMap[K] {
  const made = document.createElement(name);
  if (className) made.className = className;
  // Strings become text nodes, so markup in them is shown and not parsed.
  made.append(...content);
  return made;
}
