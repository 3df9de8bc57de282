/** What the user's hands do in a layer, which it doesn't hear of once it has left the page. */
export class LayerInput {
  /** What has the keyboard there, or had it before a call took it. */
  focused: Element | null = null;
  /** Whether the browser marks that, as it does for those who came there by keys. */
  isFocusMarked = false;

  private readonly presses = new Map<number, PointerEvent>();

  constructor(layer: HTMLElement) {
    layer.addEventListener("focusin", ({ target }) => {
      this.focused = target as Element;
      this.isFocusMarked = this.focused.matches(":focus-visible");
    });
    // Of a frame that takes the keyboard only the window tells.
    window.addEventListener("blur", () => {
      const { activeElement } = document;
      if (!(activeElement instanceof HTMLIFrameElement) || !layer.contains(activeElement)) return;
      this.focused = activeElement;
      this.isFocusMarked = false;
    });
    layer.addEventListener("pointerdown", (event) => this.presses.set(event.pointerId, event), true);
    for (const type of ["pointerup", "pointercancel"] as const)
      layer.addEventListener(type, ({ pointerId }) => this.presses.delete(pointerId), true);
  }

  /** Ends what fingers and buttons hold or drag: where they are let go, the layer is gone. */
  cancelPresses(): void {
    for (const { target, pointerId, pointerType, isPrimary } of this.presses.values()) {
      const end = { pointerId, pointerType, isPrimary, bubbles: true };
      target?.dispatchEvent(new PointerEvent("pointercancel", end));
      if (pointerType === "touch") target?.dispatchEvent(new TouchEvent("touchcancel", { bubbles: true }));
    }
  }
}
