/** Runs in the page: pastes, where the keyboard is, what another program copied, by its types. */
export function pasteTexts(types: Readonly<Record<string, string>>): void {
  const clipboardData = new DataTransfer();
  for (const [type, data] of Object.entries(types)) clipboardData.setData(type, data);
  const event = new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true });
  document.activeElement!.dispatchEvent(event);
}
