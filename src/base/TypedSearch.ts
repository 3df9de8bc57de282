import { LatestList } from "./LatestList.ts";
import { LatestRun } from "./LatestRun.ts";
import type { PagedList } from "./PagedList.ts";

const pauseMs = 350;

/** Looks for what is typed, once the typing pauses. */
export class TypedSearch<T, List extends PagedList<T> = PagedList<T>> extends LatestList<T, List> {
  /** As it was typed. */
  text = "";
  private readonly typing = new LatestRun();

  constructor(
    private readonly search: (query: string) => List,
    /** What there is without a word. */
    readonly all?: List,
  ) {
    super();
    if (all) void this.ask(all);
  }

  override dispose(): void {
    this.typing.cancel();
    this.all?.dispose();
    super.dispose();
  }

  override get state(): PagedList<T>["state"] {
    return this.text.trim() === "" && !this.all ? "complete" : super.state;
  }

  type(text: string): void {
    this.text = text;
    this.typing.cancel();
    if (text.trim() !== "") {
      this.leave();
      this.typing.after(pauseMs, () => this.begin());
    } else if (this.all) void this.ask(this.all);
    else this.clear();
  }

  /** Doesn't wait for the pause. */
  begin(): void {
    this.typing.cancel();
    const query = this.text.trim();
    if (query !== "") void this.ask(this.search(query));
  }

  protected override end(list: List | undefined): void {
    if (list !== this.all) super.end(list);
  }
}
