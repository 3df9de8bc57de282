import { ChangeNotifier } from "./ChangeNotifier.ts";
import { emptyList } from "./emptyList.ts";
import { LatestRun } from "./LatestRun.ts";
import type { ListedItems, PagedList } from "./PagedList.ts";

const pauseMs = 350;

/** Looks for what is typed, once the typing pauses. What was found before stays until there is an answer. */
export class TypedSearch<T, List extends PagedList<T> = PagedList<T>>
  extends ChangeNotifier
  implements ListedItems<T>
{
  /** As it was typed. */
  text = "";
  /** What the items are from. */
  shown: List | undefined;
  /** What was asked last; undefined while somebody types. */
  private asked: List | undefined;
  private readonly typing = new LatestRun();

  constructor(
    private readonly search: (query: string) => List,
    /** What there is without a word. */
    readonly all?: List,
  ) {
    super();
    all?.addListener(this.follow);
    if (all) this.ask(all);
  }

  override dispose(): void {
    this.typing.cancel();
    for (const list of [this.asked, this.shown, this.all]) list?.dispose();
    super.dispose();
  }

  get items(): readonly T[] {
    return this.shown?.items ?? emptyList;
  }

  get state(): PagedList<T>["state"] {
    return this.asked?.state ?? (this.text.trim() === "" ? "complete" : "loading");
  }

  get error(): unknown {
    return this.asked?.error;
  }

  /** What is shown was found for something else. */
  get isStale(): boolean {
    return this.shown !== this.asked;
  }

  type(text: string): void {
    this.text = text;
    this.typing.cancel();
    this.leave();
    if (text.trim() !== "") this.typing.after(pauseMs, () => this.begin());
    else if (this.all) this.ask(this.all);
    else this.show();
    this.notifyListeners();
  }

  /** Doesn't wait for the pause. */
  begin(): void {
    this.typing.cancel();
    const query = this.text.trim();
    if (query === "") return;
    this.leave();
    const list = this.search(query);
    list.addListener(this.follow);
    this.ask(list);
  }

  async loadMore(): Promise<void> {
    await this.asked?.loadMore();
  }

  async retry(): Promise<void> {
    await this.asked?.retry();
  }

  private ask(list: List): void {
    this.asked = list;
    if (list.items.length === 0) void list.loadMore();
    this.follow();
  }

  private readonly follow = (): void => {
    const { asked } = this;
    if (asked && (asked.items.length > 0 || asked.state === "complete")) this.show();
    this.notifyListeners();
  };

  private leave(): void {
    const { asked } = this;
    this.asked = undefined;
    if (asked !== this.shown) this.end(asked);
  }

  private show(): void {
    if (this.shown === this.asked) return;
    this.end(this.shown);
    this.shown = this.asked;
  }

  private end(list: List | undefined): void {
    if (list !== this.all) list?.dispose();
  }
}
