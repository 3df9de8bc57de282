/** Only Chromium has it. */
type KeyboardOwner = Navigator & { readonly keyboard?: { lock(keys: readonly string[]): Promise<void> } };

/** Where the window stood, unless the page was loaded anew since. */
let place: readonly [x: number, y: number, width: number, height: number] | null = null;

/** The program's own window leaves F11 to the page; every other window of a browser has it already. */
export function fillScreenWithKey(): void {
  // Before the PIN pad, which keeps all keys for itself.
  window.addEventListener("keydown", (event) => void onKeyDown(event), { capture: true });
}

async function onKeyDown(event: KeyboardEvent): Promise<void> {
  if (matchMedia("(display-mode: browser)").matches) return;
  const isFull = matchMedia("(display-mode: fullscreen)").matches;
  // The browser says that holding it ends the full screen, and leaves that to the page, too.
  if (isFull && event.key === "Escape" && event.repeat) leave();
  if (event.key !== "F11" || event.repeat) return;
  event.preventDefault();
  if (isFull) leave();
  else await enter();
}

async function enter(): Promise<void> {
  place = [screenX, screenY, outerWidth, outerHeight];
  await document.documentElement.requestFullscreen();
  // It closes pages and sheets here.
  await (navigator as KeyboardOwner).keyboard?.lock(["Escape"]);
}

/** This browser refuses `exitFullscreen`, but a window that gets a size isn't in full screen any more. */
function leave(): void {
  const { availWidth, availHeight } = screen;
  const middle = [availWidth / 10, availHeight / 10, availWidth * 0.8, availHeight * 0.8] as const;
  const [x, y, width, height] = place ?? middle;
  window.resizeTo(width, height);
  window.moveTo(x, y);
}
