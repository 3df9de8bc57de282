import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { DisposableStore } from "../base/Disposable.ts";
import { BackDispatcher } from "./BackDispatcher.ts";
import { markWriting } from "./markWriting.ts";
import { PageState } from "./PageState.ts";
import { type PageName, type PageRef, type Pages, pageRef } from "./Pages.ts";

/** "page" slides in from the side, "dialog" covers everything from below. */
type PagePresentation = "page" | "dialog";

/** One page on a stack, for as long as it stays there. */
export class PageEntry {
  private static nextKey = 1;

  readonly key = PageEntry.nextKey++;
  /** Asked before Back closes this page. */
  readonly backHandlers = new BackDispatcher();
  /** What was typed and chosen on it, whichever layout draws it: see `usePageState`. */
  readonly state = new PageState();
  /** Released when it closes. */
  readonly resources = new DisposableStore();
  /** The stack that it lies on: another layout may have moved it. Null once it is closed. */
  navigator: Navigator | null = null;

  constructor(
    /** Null for a stack's first page, which its owner draws. */
    public page: PageRef | null,
    readonly presentation: PagePresentation,
    readonly complete: (result: unknown) => void,
  ) {}
}

/** A stack of pages over a first one that never closes. */
export class Navigator extends ChangeNotifier {
  private stack: readonly PageEntry[] = [];
  /** Goes up when the first page becomes another one. */
  private restarts = 0;

  constructor() {
    super();
    this.show([new PageEntry(null, "page", () => {})]);
  }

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
      this.show([...this.stack, new PageEntry(page, presentation, complete)]);
    });
  }

  /** Puts a page in the place of the one on top, which ends without a result. */
  replace(page: PageRef): Promise<unknown> {
    return new Promise((complete) => {
      const replaced = this.canPop ? this.top : null;
      this.show([
        ...(replaced ? this.stack.slice(0, -1) : this.stack),
        new PageEntry(page, replaced?.presentation ?? "page", complete),
      ]);
      replaced?.complete(undefined);
    });
  }

  pop(result?: unknown): void {
    if (this.canPop) this.close(this.top, result);
  }

  /** Closes this page wherever it lies; nothing happens when it is closed already. */
  close(entry: PageEntry, result?: unknown): void {
    if (entry === this.stack[0] || !this.stack.includes(entry)) return;
    this.show(this.stack.filter((other) => other !== entry));
    entry.complete(result);
  }

  /** Hands the pages over this one to another stack, where they stay open. */
  moveAbove(entry: PageEntry, to: Navigator): void {
    const rest = this.stack.slice(0, this.stack.indexOf(entry) + 1);
    const moved = this.stack.slice(rest.length);
    if (moved.length === 0) return;
    to.show([...to.stack, ...moved]);
    this.show(rest);
  }

  popToRoot(): void {
    const closed = this.stack.slice(1);
    if (closed.length === 0) return;
    this.show(this.stack.slice(0, 1));
    for (const entry of closed.reverse()) entry.complete(undefined);
  }

  /** Closes all pages, since the owner draws another first one from now on. */
  restart(): void {
    this.restarts += 1;
    this.popToRoot();
  }

  /**
   * Tells later whether the user is still where they are now, and hasn't begun to write there: what comes late must not lead
   * them away from elsewhere, nor half a sentence into another chat.
   */
  markPlace(): () => boolean {
    const { top, restarts } = this;
    const journeys = appNavigator.restarts;
    const isWriting = markWriting();
    return () =>
      !this.isDisposed &&
      !isWriting() &&
      this.top === top &&
      this.restarts === restarts &&
      appNavigator.restarts === journeys;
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

  private show(entries: readonly PageEntry[]): void {
    const before = this.stack;
    this.stack = entries;
    for (const entry of entries) entry.navigator = this;
    this.notifyListeners();
    for (const entry of before) {
      if (entry.navigator !== this || this.stack.includes(entry)) continue;
      entry.navigator = null;
      entry.resources.dispose();
    }
  }
}

/** The stack that fills the window, for code that is not a view and for pages that cover all tabs. */
export const appNavigator = new Navigator();
