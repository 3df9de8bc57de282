import { expect, it } from "vitest";
import { RowLayout } from "./RowLayout.ts";

const rows = (...numbers: number[]) => numbers.map((number) => known[number]!);
const known = Array.from({ length: 30 }, (_, number) => ({
  id: `${number}`,
  record: number,
  estimate: (width: number) => number + width,
}));

it("knows where each row lies, whatever comes, goes or changes its place", () => {
  const layout = new RowLayout();
  const lists = [
    rows(10, 11, 12, 13),
    rows(5, 6, 7, 10, 11, 12, 13),
    rows(5, 6, 7, 10, 11, 12, 13, 14, 15),
    rows(5, 6, 12, 13, 14, 15),
    rows(1, 6, 5, 13, 12, 14, 15, 16),
    rows(20, 21),
    [],
    rows(3, 4),
  ];
  layout.update(lists[0]!, 100);
  layout.measure("12", 7);
  for (const width of [100, 50]) {
    for (const list of lists) {
      layout.update(list, width);
      let offset = 0;
      for (const [index, row] of list.entries()) {
        expect([layout.indexOf(row.id), layout.offset(index)]).toEqual([index, offset]);
        offset += row.id === "12" && width === 100 ? 7 : row.estimate(width);
      }
      expect(layout.total).toBe(offset);
      for (const { id } of known)
        if (!list.some((row) => row.id === id)) expect(layout.indexOf(id)).toBe(undefined);
    }
  }
});
