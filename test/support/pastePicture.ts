/** Runs in the page: pastes a small picture where the keyboard is. */
export async function pastePicture(): Promise<void> {
  const canvas = new OffscreenCanvas(300, 200);
  canvas.getContext("2d")!.fillRect(0, 0, 200, 200);
  const clipboardData = new DataTransfer();
  clipboardData.items.add(new File([await canvas.convertToBlob()], "picture.png", { type: "image/png" }));
  const event = new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true });
  document.activeElement!.dispatchEvent(event);
}
