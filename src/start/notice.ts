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
  document.body.append(backdrop);
  backdrop.querySelector("button")?.focus();
}

/** A line above the program, which goes on. An empty text takes it away. */
export function showStrip(text: string): void {
  document.querySelector(`.${styles.strip}`)?.remove();
  if (text === "") return;
  const strip = element("div", styles.strip, text);
  strip.role = "alert";
  document.body.append(strip);
}

function element<K extends keyof HTMLElementTagNameMap>(
  name: K,
  className: string | undefined,
  ...content: (Node | string)[]
): HTMLElementTagNameMap[K] {
  const made = document.createElement(name);
  if (className) made.className = className;
  made.append(...content);
  return made;
}
