import { ChangeNotifier } from "./ChangeNotifier.ts";
import { DisposableStore } from "./Disposable.ts";
import { emptyList } from "./emptyList.ts";
import type { Removals } from "./Removals.ts";

interface ListPage<T> {
  readonly items: readonly T[];
  readonly isLast: boolean;
  /** How many positions of Telegram's list it fills, where pages are asked for by their position. */
  readonly length?: number;
}

/**
 * A long list that comes page after page, one at a time; a failed page is asked for again. Nobody is left out or named
 * twice when others come or go meanwhile.
 */
export abstract class PagedList<T> extends ChangeNotifier {
  state: "idle" | "loading" | "failed" | "complete" = "idle";
  /** Why the last page failed. */
  error: unknown;
  /** A new list object for each change. */
  items: readonly T[] = emptyList;
  private readonly known = new Set<unknown>();
  /** Where the next page begins. */
  private offset = 0;
  /** Goes up when those who follow may stand elsewhere. */
  private moves = 0;
  private readonly connections = new DisposableStore();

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
    this.connections.dispose();
    super.dispose();
  }

  async loadMore(): Promise<void> {
    if (this.state === "loading" || this.state === "complete") return;
    this.setState("loading");
    try {
      let page: ListPage<T>;
      let added: readonly T[];
      do {
        page = await this.loadSteadyPage();
        this.offset += page.length ?? 0;
        added = page.items.filter((item) => this.isNew(item));
      } while (added.length === 0 && !page.isLast && !this.isDisposed);
      this.items = [...this.items, ...added];
      this.setState(page.isLast ? "complete" : "idle");
    } catch (error) {
      this.error = error;
      this.setState("failed");
    }
  }

  /** It is in Telegram's list no more. */
  remove(key: unknown): void {
    this.moves += 1;
    if (!this.known.delete(key)) return;
    this.offset = Math.max(0, this.offset - 1);
    this.items = this.items.filter((item) => this.keyOf(item) !== key);
    this.notifyListeners();
  }

  /** It is in Telegram's list now, before all others. */
  protected addFirst(item: T): void {
    if (!this.isNew(item)) return;
    this.items = [item, ...this.items];
    this.notifyListeners();
  }

  /** What follows; without items when all of them were known. */
  protected abstract loadPage(offset: number): Promise<ListPage<T>>;

  protected keyOf(item: T): unknown {
    return item;
  }

  /** Those who follow move up when somebody goes: a page that was on its way may miss one, or name who is gone. */
  private async loadSteadyPage(): Promise<ListPage<T>> {
    for (;;) {
      if (this.offset > 0) await this.removals?.whenSettled();
      const { moves } = this;
      const page = await this.loadPage(this.offset);
      if (moves === this.moves || this.isDisposed) return page;
    }
  }

  private isNew(item: T): boolean {
    const key = this.keyOf(item);
    const isNew = !this.known.has(key);
    this.known.add(key);
    return isNew;
  }

  private setState(state: typeof this.state): void {
    this.state = state;
    this.notifyListeners();
  }
}
