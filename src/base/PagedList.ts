import { ChangeNotifier } from "./ChangeNotifier.ts";
import { emptyList } from "./emptyList.ts";

interface ListPage<T> {
  readonly items: readonly T[];
  readonly isLast: boolean;
}

/** A long list that comes page after page, one at a time; a failed page is asked for again. */
export abstract class PagedList<T> extends ChangeNotifier {
  state: "idle" | "loading" | "failed" | "complete" = "idle";
  /** Why the last page failed. */
  error: unknown;
  /** A new list object for each change. */
  items: readonly T[] = emptyList;

  async loadMore(): Promise<void> {
    if (this.state === "loading" || this.state === "complete") return;
    this.setState("loading");
    try {
      let page: ListPage<T>;
      do page = await this.loadPage();
      while (page.items.length === 0 && !page.isLast && !this.isDisposed);
      this.items = [...this.items, ...page.items];
      this.setState(page.isLast ? "complete" : "idle");
    } catch (error) {
      this.error = error;
      this.setState("failed");
    }
  }

  /** What follows; without items when all of them were known. */
  protected abstract loadPage(): Promise<ListPage<T>>;

  private setState(state: typeof this.state): void {
    this.state = state;
    this.notifyListeners();
  }
}
