import type { RefObject } from "react";
import type { Disposable } from "../../base/Disposable.ts";
import type { RowElements } from "./RowElements.ts";

/** What arrows and Tab mean in these is their own affair. */
const ownKeys = "input, textarea, select, [contenteditable], [role=slider]";

/**
 * Leads the keyboard from row to row. The rows are one stop on the way of the Tab key, however many controls they
 * hold: it enters the row that was active last, goes through what is in it, and leaves them all. A row that can be
 * active has an element with a `tabindex` around everything in it.
 */
export class RowFocus implements Disposable {
  private last: string | undefined;

  constructor(
    private readonly scroller: RefObject<HTMLElement | null>,
    private readonly rows: RowElements,
  ) {
    document.addEventListener("keydown", this.onTab, { capture: true });
  }

  dispose(): void {
    document.removeEventListener("keydown", this.onTab, { capture: true });
  }

  /** The row that has the keyboard. */
  get current(): string | undefined {
    return this.rows.idAround(document.activeElement);
  }

  static keepsArrows(element: Element): boolean {
    return element.closest(ownKeys) !== null;
  }

  /** Makes a row active that is drawn. */
  activate(row: string): void {
    this.last = row;
    this.rows.targetOf(row)?.focus({ preventScroll: true });
  }

  /** The row to go to from here, down with 1 and up with -1. */
  next(step: 1 | -1): string | undefined {
    const rows = this.targets();
    const { current } = this;
    // Whoever has paged on from it goes on from there.
    const from = current !== undefined && this.isSeen(current) ? current : this.lastSeen();
    if (from !== undefined) return rows[rows.indexOf(from) + step];
    const seen = rows.filter((row) => this.isSeen(row));
    return seen.at(step === 1 ? 0 : -1);
  }

  /** The first row in view, or the last one: more may be loaded beyond it by now. */
  end(step: 1 | -1): string | undefined {
    const rows = this.targets();
    const seen = rows.filter((row) => this.isSeen(row));
    return (seen.length > 0 ? seen : rows).at(step === 1 ? -1 : 0);
  }

  /** Who gets the keyboard when the row that has it goes: the nearest one that stays. */
  heir(stays: (row: string) => boolean): string | undefined {
    const { current } = this;
    if (current === undefined || stays(current)) return undefined;
    const rows = this.targets();
    const at = rows.indexOf(current);
    return rows.slice(at).find(stays) ?? rows.slice(0, at).findLast(stays);
  }

  private targets(): string[] {
    return this.rows.drawn.filter((row) => this.rows.targetOf(row));
  }

  private isSeen(row: string): boolean {
    const box = this.rows.boxOf(row);
    return box !== undefined && box.bottom > 0 && box.top < this.scroller.current!.clientHeight;
  }

  private lastSeen(): string | undefined {
    return this.last !== undefined && this.isSeen(this.last) ? this.last : undefined;
  }

  /** Where the reader begins, if that is on screen: at the line above what is new. */
  private firstStop(): string | undefined {
    return this.targets().find((row) => this.rows.targetOf(row)!.dataset.firstStop && this.isSeen(row));
  }

  /** Hides what Tab passes by for just as long as the browser looks for the next stop. */
  private readonly onTab = (event: KeyboardEvent): void => {
    if (event.key !== "Tab" || !this.scroller.current?.checkVisibility()) return;
    const { current } = this;
    const stop = current ?? this.lastSeen() ?? this.firstStop() ?? this.next(-1);
    const target = stop === undefined ? undefined : this.rows.targetOf(stop);
    const others = this.rows.drawn.filter((row) => row !== stop);
    const passed = [
      ...others.map((row) => this.rows.elementOf(row)!),
      ...(current === undefined ? (target?.children ?? []) : []),
    ] as HTMLElement[];
    for (const element of passed) element.inert = true;
    if (target) target.tabIndex = 0;
    const comeBack = () => {
      for (const element of passed) element.inert = false;
      if (target) target.tabIndex = -1;
    };
    // A busy browser is late with timers, and the next key would lead nowhere. But the focus may leave the page.
    document.addEventListener("focusin", comeBack, { once: true });
    setTimeout(comeBack);
  };
}
