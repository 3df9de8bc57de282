const { requestAnimationFrame: draw, cancelAnimationFrame: cancel } = window;
/** What is to run before the next frame of a hidden window. */
const waiting = new Map<number, FrameRequestCallback>();
let lastId = 0;

/** The reader comes to the window or goes to another one, which stands beside it or hides it: nothing is drawn then. */
export function turnWindow(where: "here" | "beside" | "hidden"): void {
  const isHidden = where === "hidden";
  document.hasFocus = () => where === "here";
  Object.defineProperty(document, "visibilityState", {
    configurable: true,
    value: isHidden ? "hidden" : "visible",
  });
  window.requestAnimationFrame = isHidden ? wait : draw;
  window.cancelAnimationFrame = (id) => waiting.delete(id) || cancel(id);
  if (!isHidden) for (const [id, run] of waiting) draw((now) => waiting.delete(id) && run(now));
  window.dispatchEvent(new Event(where === "here" ? "focus" : "blur"));
  document.dispatchEvent(new Event("visibilitychange"));
}

function wait(run: FrameRequestCallback): number {
  lastId -= 1;
  waiting.set(lastId, run);
  return lastId;
}
