import { tabStops } from "../components/overlay/focus.ts";

/**
 * Beyond the page's last control the browser has none of its own. While it looks for one, the window is without the
 * keyboard, as if its user had left. So the way of the Tab key ends within the page, and begins there anew.
 */
export function keepTabInPage(root: Element): void {
  const [start, end] = [document.createElement("div"), document.createElement("div")];
  for (const edge of [start, end]) edge.tabIndex = 0;
  root.before(start);
  root.after(end);
  start.addEventListener("focus", ({ relatedTarget }) => {
    // Whoever comes from nowhere is on the way into the page.
    tabStops(root)
      .at(relatedTarget ? -1 : 0)
      ?.focus();
  });
  end.addEventListener("focus", () => tabStops(root)[0]?.focus());
}
