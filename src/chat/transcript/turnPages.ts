import type { KeyboardEvent } from "react";

/** So much of the view the page keys move, as in other lists. */
const pageShare = 0.875;

/** For what holds messages and a field: there the page keys move the messages while one writes, unless the text has pages of its own. */
export function turnPages(event: KeyboardEvent<HTMLElement>): void {
  const { key, target, currentTarget } = event;
  if (key !== "PageUp" && key !== "PageDown") return;
  if (event.defaultPrevented || event.ctrlKey || event.shiftKey || event.altKey || event.metaKey) return;
  const field = (target as Element).closest("[contenteditable=true], textarea");
  const text = field?.closest(".cm-scroller") ?? field;
  const messages = currentTarget.querySelector("[data-messages]");
  if (!text || !messages || text.scrollHeight > text.clientHeight + 1) return;
  event.preventDefault();
  messages.scrollBy(0, (key === "PageUp" ? -pageShare : pageShare) * messages.clientHeight);
}
