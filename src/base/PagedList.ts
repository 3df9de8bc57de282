import { ChangeNotifier } from "./ChangeNotifier.ts";
import { DisposableStore } from "./Disposable.ts";
import { emptyList } from "./emptyList.ts";
import type { Removals } from "./Removals.ts";

/** Where a page begins. */
export interface PageStart {
  /** How many positions of Telegram's list the pages before it fill. */
  readonly offset: number;
  /** What the page before it named as its `next`; empty for the first one. */
  readonly next: string;
}

interface ListPage<T> {
  readonly items: readonly T[];
  readonly isLast: boolean;
  /** How many positions of Telegram's list it fills, where pages are asked for by their position. */
  readonly length?: number;
  readonly next?: string;
}

/** What a view needs of a list, whether its user looks through all of it or through what a search finds. */
export interface ListedItems<T>
  extends Pick<PagedList<T>, "addListener" | "error" | "items" | "loadMore" | "retry" | "state"> {
  /** What the items were found with; another search begins at its top. */
  readonly shown?: unknown;
  /** That was something else than what is looked for by now. */
  readonly isStale?: boolean;
}

/** What has come of a list. */
class Pages<T> {
  items: readonly T[] = emptyList;
  start: PageStart = { offset: 0, next: "" };
  isComplete = false;
  count = 0;
  readonly known = new Set<unknown>();
}

/**
 * A long list that comes page after page, one at a time; a failed page is asked for again. Nobody is left out or named
 * twice when others come or go meanwhile. Whoever makes one says how a page is asked for, and what changes it: `change`
 * where Telegram tells what has become of an item, `renew` where it only tells that something has.
 */
export abstract class PagedList<T> extends ChangeNotifier {
  state: "idle" | "loading" | "failed" | "complete" = "idle";
  /** Why the last page failed. */
  error: unknown;
  private current = new Pages<T>();
  /** All that is shown, asked for anew; takes its place once it is here. */
  private fresh: Pages<T> | undefined;
  private wantsMore = false;
  private isOutdated = false;
  private renewal: ReturnType<typeof setTimeout> | undefined;
  private loading: Promise<void> | undefined;
  /** Goes up when those who follow may stand elsewhere. */
  private moves = 0;
  protected readonly connections = new DisposableStore();
  /** Several things may change at once: they are asked for together. Long lists take many requests, and wait longer. */
  protected readonly renewalPauseMs: number = 300;

  constructor(private readonly removals?: Removals) {
    super();
    if (!removals) return;
    this.connections.add(removals.done.listen((id) => this.remove(id)));
    this.connections.add(
      removals.addListener(() => {
        this.moves += 1;
      }),
    );
  }

  override dispose(): void {
    clearTimeout(this.renewal);
    this.connections.dispose();
    super.dispose();
  }

  /** A new list object for each change. */
  get items(): readonly T[] {
    return this.current.items;
  }

  /** The next page, unless there is none or it is on its way; a failed one only when the user wants it. */
  async loadMore(): Promise<void> {
    if (this.state === "idle") await this.retry();
  }

  async retry(): Promise<void> {
    if (this.state === "loading" || this.state === "complete") return;
    this.wantsMore = true;
    this.setState("loading");
    await this.load();
  }

  /** Something is different in Telegram's list: all that is shown is asked for again, and stays until that is here. */
  renew(): void {
    const pause = this.renewalPauseMs * Math.max(1, this.current.count) ** 2;
    this.renewal ??= setTimeout(() => {
      this.renewal = undefined;
      // Nobody has wanted to see it yet.
      if (this.state === "idle" && this.current.count === 0) return;
      this.isOutdated = true;
      void this.load();
    }, pause);
  }

  /** It is in Telegram's list no more. */
  remove(key: unknown): void {
    this.moves += 1;
    for (const pages of this.all) {
      if (!pages.known.delete(key)) continue;
      const { offset, next } = pages.start;
      pages.start = { offset: Math.max(0, offset - 1), next };
    }
    this.change((items) => items.filter((item) => this.keyOf(item) !== key));
  }

  /** It is in Telegram's list now, before all others. */
  protected addFirst(item: T): void {
    const key = this.keyOf(item);
    for (const pages of this.all) {
      if (pages.known.has(key)) continue;
      pages.known.add(key);
      pages.items = [item, ...pages.items];
    }
    this.notifyListeners();
  }

  /** Gives items as they are now; the same list if nothing has changed there. */
  protected change(renew: (items: readonly T[]) => readonly T[]): void {
    const before = this.items;
    for (const pages of this.all) pages.items = renew(pages.items);
    if (this.items === before) return;
    this.notifyListeners();
    // Nobody could scroll to the end of what is left.
    if (this.items.length === 0) void this.loadMore();
  }

  /** What follows; without items when all of them were known. */
  protected abstract loadPage(start: PageStart): Promise<ListPage<T>>;

  protected keyOf(item: T): unknown {
    return item;
  }

  private get all(): readonly Pages<T>[] {
    return this.fresh ? [this.current, this.fresh] : [this.current];
  }

  private load(): Promise<void> {
    this.loading ??= this.loadWanted();
    return this.loading;
  }

  private async loadWanted(): Promise<void> {
    let state: typeof this.state;
    try {
      while ((this.wantsMore || this.isOutdated) && !this.isDisposed) {
        if (this.isOutdated) await this.loadAnew();
        else {
          this.wantsMore = false;
          await this.addPage(this.current);
        }
      }
      state = this.current.isComplete ? "complete" : "idle";
    } catch (error) {
      this.wantsMore = false;
      this.isOutdated ||= this.fresh !== undefined;
      this.fresh = undefined;
      this.error = error;
      state = "failed";
    }
    // Whoever hears of it may want the next page at once.
    this.loading = undefined;
    this.setState(state);
  }

  private async loadAnew(): Promise<void> {
    // Something may change again before all of it is here.
    this.isOutdated = false;
    const wanted = this.items.length;
    const fresh = new Pages<T>();
    this.fresh = fresh;
    do await this.addPage(fresh);
    while (fresh.items.length < wanted && !fresh.isComplete && !this.isDisposed);
    this.current = fresh;
    this.fresh = undefined;
  }

  private async addPage(pages: Pages<T>): Promise<void> {
    let added: readonly T[] = emptyList;
    while (added.length === 0 && !pages.isComplete && !this.isDisposed) {
      const page = await this.loadSteadyPage(pages);
      const { length = 0, next = "" } = page;
      pages.start = { offset: pages.start.offset + length, next };
      pages.isComplete = page.isLast;
      pages.count += 1;
      added = page.items.filter((item) => {
        const key = this.keyOf(item);
        return !pages.known.has(key) && pages.known.add(key);
      });
    }
    pages.items = [...pages.items, ...added];
  }

  /** Those who follow move up when somebody goes: a page that was on its way may miss one, or name who is gone. */
  private async loadSteadyPage(pages: Pages<T>): Promise<ListPage<T>> {
    for (;;) {
      if (pages.start.offset > 0) await this.removals?.whenSettled();
      const { moves } = this;
      const page = await this.loadPage(pages.start);
      if (moves === this.moves || this.isDisposed) return page;
    }
  }

  private setState(state: typeof this.state): void {
    this.state = state;
    this.notifyListeners();
  }
}
