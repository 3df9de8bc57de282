import type { RefObject } from "react";
import type { Disposable } from "../../base/Disposable.ts";
import type { RowLayout } from "./RowLayout.ts";

/** In layout pixels, from the upper edge of the view. */
export interface RowBox {
  readonly top: number;
  readonly bottom: number;
}

/** The rows that are drawn: where they are on screen, and how high they really are. */
export class RowElements implements Disposable {
  private readonly elements = new Map<string, HTMLElement>();
  private readonly ids = new WeakMap<Element, string>();
  private readonly sizes: ResizeObserver;
  /** So far `align` moved the rows down. */
  private shift = 0;

  constructor(
    private readonly scroller: RefObject<HTMLElement | null>,
    private readonly content: RefObject<HTMLElement | null>,
    private readonly layout: RowLayout,
    /** Called before the browser paints the new heights. */
    onResize: () => void,
  ) {
    this.sizes = new ResizeObserver((entries) => {
      let isChanged = false;
      for (const { target, borderBoxSize } of entries) {
        const id = this.ids.get(target)!;
        // Under the app lock it isn't in the page, and has no height there.
        if (this.elements.get(id) !== target || !target.isConnected) continue;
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

  has(id: string): boolean {
    return this.elements.has(id);
  }

  /** Those drawn, from above. */
  get drawn(): string[] {
    return [...(this.content.current?.children ?? [])].map((element) => this.ids.get(element)!);
  }

  elementOf(id: string): HTMLElement | undefined {
    return this.elements.get(id);
  }

  /** What has the keyboard when this row is active. */
  targetOf(id: string): HTMLElement | null {
    return this.elements.get(id)?.querySelector<HTMLElement>(":scope > [tabindex]") ?? null;
  }

  /** Undefined while the row isn't drawn. */
  boxOf(id: string): RowBox | undefined {
    const element = this.elements.get(id);
    return element && this.measure(element);
  }

  /** Those drawn and where they are, from above. */
  *boxes(): Generator<readonly [id: string, box: RowBox]> {
    const { ground } = this;
    for (const element of this.content.current?.children ?? [])
      yield [this.ids.get(element)!, this.measure(element, ground)];
  }

  /** The first row from above that fits. */
  find(
    fits: (id: string, box: RowBox) => boolean,
  ): { readonly row: string; readonly top: number } | undefined {
    for (const [row, box] of this.boxes()) if (fits(row, box)) return { row, top: box.top };
    return undefined;
  }

  /** From the top of the first row to the bottom of the last one. A last scroll event can come after the rows. */
  get extent(): RowBox | undefined {
    const first = this.content.current?.firstElementChild;
    const last = this.content.current?.lastElementChild;
    return first && last ? { top: this.measure(first).top, bottom: this.measure(last).bottom } : undefined;
  }

  idAround(node: Node | null): string | undefined {
    const content = this.content.current;
    if (!content?.contains(node)) return undefined;
    let row = node;
    while (row && row.parentNode !== content) row = row.parentNode;
    return row ? this.ids.get(row as Element) : undefined;
  }

  /** Takes in the heights of rows that were just drawn, before the observer tells them. */
  measureNew(): void {
    const { ground } = this;
    for (const [id, element] of this.elements) {
      if (this.layout.isMeasured(id)) continue;
      const { top, bottom } = this.measure(element, ground);
      this.layout.measure(id, bottom - top);
    }
  }

  /**
   * The browser scrolls by whole pixels, but rows aren't whole pixels high: what is read would twitch whenever others
   * change. So all rows are moved by part of a pixel, for this point to come exactly to the upper edge of the view, from
   * which it is given; without one, for the end to come to the lower edge.
   */
  align(point?: number): void {
    const content = this.content.current!;
    const { top, bottom } = this.measure(content);
    const scale = devicePixelRatio * this.zoom;
    const length = ((point ?? bottom) - top) * scale;
    // The browser's layout knows nothing smaller than this.
    const shift = Math.round((Math.round(length) - length) * 64) / 64 / scale;
    if (shift === this.shift) return;
    this.shift = shift;
    content.style.top = `${shift}px`;
  }

  dispose(): void {
    this.sizes.disconnect();
  }

  /** Rectangles are in window pixels. */
  private get zoom(): number {
    return this.scroller.current!.currentCSSZoom ?? 1;
  }

  /** What many rows are measured against needs one look. */
  private get ground(): { readonly origin: number; readonly zoom: number } {
    return { origin: this.scroller.current!.getBoundingClientRect().top, zoom: this.zoom };
  }

  private measure(element: Element, { origin, zoom } = this.ground): RowBox {
    const { top, bottom } = element.getBoundingClientRect();
    return { top: (top - origin) / zoom, bottom: (bottom - origin) / zoom };
  }
}
