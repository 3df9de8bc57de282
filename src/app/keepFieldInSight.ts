/** An on-screen keyboard takes half of the window: the field that it is for stays in what is left. */
export function keepFieldInSight(): void {
  window.addEventListener("resize", () => {
    // Pages take their new height with the next picture.
    requestAnimationFrame(() => {
      const focused = document.activeElement;
      if (focused?.matches("input, textarea")) focused.scrollIntoView({ block: "nearest" });
    });
  });
}
