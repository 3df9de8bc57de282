import { expect, test, vi } from "vitest";
import { PagedList, type PageStart } from "./PagedList.ts";

/** Names by their numbers, two on each page; somebody else changes them. */
class Names extends PagedList<string> {
  readonly kept = ["1 Ana", "2 Ben", "3 Cleo", "4 Dora", "5 Emil"];
  /** What happens while a page is on its way. */
  meanwhile: (() => void)[] = [];

  protected async loadPage({ next }: PageStart) {
    const first = this.kept.findIndex((name) => name.startsWith(next));
    const items = this.kept.slice(first, first + 2);
    const following = this.kept[first + 2]?.[0];
    await Promise.resolve();
    this.meanwhile.shift()?.();
    return { items, next: following, isLast: !following };
  }

  protected override keyOf(name: string): string {
    return name[0]!;
  }

  rename(before: string, after: string): void {
    this.kept[this.kept.indexOf(before)] = after;
    this.change((names) => names.map((name) => (name === before ? after : name)));
  }
}

test("what is asked for anew stays until all of it is here, and misses nothing that changes meanwhile", async () => {
  vi.useFakeTimers();
  const names = new Names();
  await names.loadMore();
  await names.loadMore();
  const seen: string[][] = [];
  names.addListener(() => seen.push([...names.items]));
  names.kept.splice(0, 1);
  names.renew();
  names.renew();
  // After the first of two pages: an answer that came before is older than this.
  names.meanwhile = [() => {}, () => names.rename("2 Ben", "2 Bob")];
  await vi.runAllTimersAsync();
  expect(seen).toEqual([
    ["1 Ana", "2 Bob", "3 Cleo", "4 Dora"],
    ["2 Bob", "3 Cleo", "4 Dora", "5 Emil"],
  ]);
  expect(names.state).toBe("complete");
  vi.useRealTimers();
});

test("who wants the next page as soon as they hear of one gets it", async () => {
  const names = new Names();
  names.addListener(() => void names.loadMore());
  void names.loadMore();
  await expect.poll(() => names.state).toBe("complete");
  expect(names.items).toEqual(names.kept);
});
