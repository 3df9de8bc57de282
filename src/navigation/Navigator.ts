import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { BackDispatcher } from "./BackDispatcher.ts";
import { type PageName, type PageRef, type Pages, pageRef } from "./Pages.ts";

/** "page" slides in from the side, "dialog" covers everything from below. */
type PagePresentation = "page" | "dialog";

/** One page on a stack, for as long as it stays there. */
export class PageEntry {
  private static nextKey = 1;

  readonly key = PageEntry.nextKey++;
  /** Asked before Back closes this page. */
  readonly backHandlers = new BackDispatcher();
  /** What was typed on it, while it isn't drawn: see `usePageState`. */
  readonly typed = new Map<string, unknown>();

  constructor(
    /** Null for a stack's first page, which its owner draws. */
    public page: PageRef | null,
    readonly presentation: PagePresentation,
    readonly complete: (result: unknown) => void,
  ) {}
}

/** A stack of pages over a first one that never closes. */
export class Navigator extends ChangeNotifier {
  private stack: readonly PageEntry[] = [new PageEntry(null, "page", () => {})];

  /** From the first page to the one on top; a new list object for each change. */
  get entries(): readonly PageEntry[] {
    return this.stack;
  }

  get top(): PageEntry {
    return this.stack.at(-1)!;
  }

  get canPop(): boolean {
    return this.stack.length > 1;
  }

  /** Resolves with the page's result when it closes; undefined when the user just went back. */
  push<K extends PageName>(
    name: K,
    input: Pages[K]["input"],
    presentation: PagePresentation = "page",
  ): Promise<Pages[K]["result"] | undefined> {
    return this.open(pageRef(name, input), presentation) as Promise<Pages[K]["result"] | undefined>;
  }

  open(page: PageRef, presentation: PagePresentation = "page"): Promise<unknown> {
    return new Promise((complete) => {
      this.stack = [...this.stack, new PageEntry(page, presentation, complete)];
      this.notifyListeners();
    });
  }

  /** Puts a page in the place of the one on top, which ends without a result. */
  replace(page: PageRef): Promise<unknown> {
    return new Promise((complete) => {
      const replaced = this.canPop ? this.top : null;
      this.stack = [
        ...(replaced ? this.stack.slice(0, -1) : this.stack),
        new PageEntry(page, replaced?.presentation ?? "page", complete),
      ];
      this.notifyListeners();
      replaced?.complete(undefined);
    });
  }

  pop(result?: unknown): void {
    if (this.canPop) this.close(this.top, result);
  }

  /** Closes this page wherever it lies; nothing happens when it is closed already. */
  close(entry: PageEntry, result?: unknown): void {
    if (entry === this.stack[0] || !this.stack.includes(entry)) return;
    this.stack = this.stack.filter((other) => other !== entry);
    this.notifyListeners();
    entry.complete(result);
  }

  /** Hands the pages over this one to another stack, where they stay open. */
  moveAbove(entry: PageEntry, to: Navigator): void {
    const rest = this.stack.slice(0, this.stack.indexOf(entry) + 1);
    const moved = this.stack.slice(rest.length);
    if (moved.length === 0) return;
    this.stack = rest;
    to.stack = [...to.stack, ...moved];
    this.notifyListeners();
    to.notifyListeners();
  }

  popToRoot(): void {
    const closed = this.stack.slice(1);
    if (closed.length === 0) return;
    this.stack = this.stack.slice(0, 1);
    this.notifyListeners();
    for (const entry of closed.reverse()) entry.complete(undefined);
  }

  /** Back as the user asks for it: the top page may handle it itself, else it closes. */
  back(): boolean {
    if (this.top.backHandlers.back()) return true;
    if (!this.canPop) return false;
    this.pop();
    return true;
  }

  override dispose(): void {
    this.popToRoot();
    super.dispose();
  }
}

/** The stack that fills the window, for code that is not a view and for pages that cover all tabs. */
export const appNavigator = new Navigator();
