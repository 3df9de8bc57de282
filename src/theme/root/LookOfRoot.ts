import type { Disposable } from "../../base/Disposable.ts";
import { prefersStillness } from "../../base/prefersStillness.ts";
import type { ThemeController } from "../ThemeController.ts";
import { requestWebFonts, rootStyleOf } from "./rootStyle.ts";

/** Keeps an element's look in step with the settings, at most once for each frame that is drawn. */
export class LookOfRoot implements Disposable {
  private frame = 0;

  constructor(
    private readonly root: HTMLElement,
    private readonly theme: ThemeController,
  ) {
    this.apply();
  }

  update(): void {
    if (this.frame !== 0) return;
    this.frame = requestAnimationFrame(() => {
      this.frame = 0;
      this.applyFading();
    });
  }

  dispose(): void {
    cancelAnimationFrame(this.frame);
  }

  /** Light and dark fade into each other; everything else changes at once. */
  private applyFading(): void {
    const next = rootStyleOf(this.theme).attributes["data-theme"];
    const isStill = prefersStillness().matches;
    if (next === this.root.dataset.theme || isStill || !document.startViewTransition) {
      this.apply();
      return;
    }
    const transition = document.startViewTransition(() => this.apply());
    // It is skipped when another one begins or the window is hidden; the change itself is made all the same.
    transition.ready.catch(() => {});
  }

  private apply(): void {
    const { attributes, properties } = rootStyleOf(this.theme);
    for (const [name, value] of Object.entries(attributes)) {
      if (value === this.root.getAttribute(name)) continue;
      if (value === null) this.root.removeAttribute(name);
      else this.root.setAttribute(name, value);
    }
    for (const [name, value] of Object.entries(properties)) {
      if (value !== this.root.style.getPropertyValue(name)) this.root.style.setProperty(name, value);
    }
    requestWebFonts(this.theme);
  }
}
