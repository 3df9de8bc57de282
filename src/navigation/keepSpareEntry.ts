/** The browser only tells of Back by leaving a history entry: this adds one that can be left. */
export function keepSpareEntry(target: Window = window): void {
  target.history.pushState({ spare: true }, "");
}
