import type { Disposable } from "../../base/Disposable.ts";
import type { RowLayout } from "./RowLayout.ts";

/** The rows that are drawn, and their real heights in layout pixels. */
export class RowElements implements Disposable {
  private readonly elements = new Map<string, HTMLElement>();
  private readonly ids = new WeakMap<Element, string>();
  private readonly sizes: ResizeObserver;

  constructor(
    private readonly layout: RowLayout,
    /** Called before the browser paints the new heights. */
    onResize: () => void,
  ) {
    this.sizes = new ResizeObserver((entries) => {
      let isChanged = false;
      for (const { target, borderBoxSize } of entries) {
        const id = this.ids.get(target)!;
        if (this.elements.get(id) !== target) continue;
        if (this.layout.measure(id, borderBoxSize[0]!.blockSize)) isChanged = true;
      }
      if (isChanged) onResize();
    });
  }

  /** For a row's `ref`. */
  readonly add = (id: string, element: HTMLElement): (() => void) => {
    this.elements.set(id, element);
    this.ids.set(element, id);
    this.sizes.observe(element);
    return () => {
      this.sizes.unobserve(element);
      if (this.elements.get(id) === element) this.elements.delete(id);
    };
  };

  get(id: string): HTMLElement | undefined {
    return this.elements.get(id);
  }

  idOf(element: Element): string | undefined {
    return this.ids.get(element);
  }

  /** Takes in the heights of rows that were just drawn, before the observer tells them. */
  measureNew(zoom: number): void {
    for (const [id, element] of this.elements) {
      if (!this.layout.isMeasured(id)) this.layout.measure(id, element.getBoundingClientRect().height / zoom);
    }
  }

  dispose(): void {
    this.sizes.disconnect();
  }
}
