/** Open, bookmark, history, downloads, new window, save, new tab. */
const refused = /^[odhjnst]$/i;

/**
 * The window shows this program only. Its browser's other windows have no lock, and one could give them an extension that
 * reads along here; a saved page would hold what mustn't leave its chat.
 */
export function refuseBrowserKeys(): void {
  // On a Mac, Control edits text.
  const command = navigator.platform.startsWith("Mac") ? "metaKey" : "ctrlKey";
  document.addEventListener("keydown", (event) => {
    if (event[command] && !event.altKey && refused.test(event.key)) event.preventDefault();
  });
}
