/**
 * What is dropped where nobody takes it the browser would open: a file in the program's place, a link in a window of its
 * own, which knows of no PIN. Fields take texts by themselves.
 */
export function refuseDrops(target: EventTarget = window): void {
  const refuse = (event: Event) => {
    const { dataTransfer, defaultPrevented } = event as DragEvent;
    if (defaultPrevented || !dataTransfer) return;
    const isField = (event.target as Element).closest?.("input, textarea, [contenteditable]");
    if (isField && !dataTransfer.types.includes("Files")) return;
    event.preventDefault();
    dataTransfer.dropEffect = "none";
  };
  target.addEventListener("dragover", refuse);
  target.addEventListener("drop", refuse);
}
