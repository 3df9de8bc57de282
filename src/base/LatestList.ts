import { ChangeNotifier } from "./ChangeNotifier.ts";
import type { Disposable } from "./Disposable.ts";
import { emptyList } from "./emptyList.ts";
import type { ListedItems } from "./PagedList.ts";

/** What is looked at of lists that follow one another: what was found before stays until there is an answer. */
export class LatestList<T, List extends ListedItems<T> & Disposable = ListedItems<T> & Disposable>
  extends ChangeNotifier
  implements ListedItems<T>
{
  /** What the items are from. */
  shown: List | undefined;
  /** What was asked last; undefined until somebody knows what to ask. */
  private asked: List | undefined;
  private readonly followed = new WeakSet<List>();

  override dispose(): void {
    for (const list of [this.asked, this.shown]) list?.dispose();
    super.dispose();
  }

  get items(): readonly T[] {
    return this.shown?.items ?? emptyList;
  }

  get state(): ListedItems<T>["state"] {
    return this.asked?.state ?? "loading";
  }

  get error(): unknown {
    return this.asked?.error;
  }

  /** What is shown was found for something else. */
  get isStale(): boolean {
    return this.shown !== this.asked;
  }

  /** Resolves when its first items are here or can't come. */
  async ask(list: List): Promise<void> {
    this.forget();
    this.asked = list;
    // One that is returned to is heard already.
    if (!this.followed.has(list)) list.addListener(this.follow);
    this.followed.add(list);
    const first = list.items.length === 0 ? list.loadMore() : undefined;
    this.follow();
    await first;
  }

  /** What was asked isn't wanted any more, and something else will be. */
  leave(): void {
    this.forget();
    this.notifyListeners();
  }

  /** Nothing is asked, and nothing found. */
  clear(): void {
    this.forget();
    this.show();
    this.notifyListeners();
  }

  async loadMore(): Promise<void> {
    await this.asked?.loadMore();
  }

  async retry(): Promise<void> {
    await this.asked?.retry();
  }

  protected end(list: List | undefined): void {
    list?.dispose();
  }

  private forget(): void {
    const { asked } = this;
    this.asked = undefined;
    if (asked !== this.shown) this.end(asked);
  }

  private readonly follow = (): void => {
    const { asked } = this;
    if (asked && (asked.items.length > 0 || asked.state === "complete")) this.show();
    this.notifyListeners();
  };

  private show(): void {
    if (this.shown === this.asked) return;
    this.end(this.shown);
    this.shown = this.asked;
  }
}
