import type { Page } from "playwright-core";
import { beforeAll, beforeEach, describe, expect, it } from "vitest";
import { openTestPage } from "../support/openTestPage.ts";
import { turnWheel } from "../support/turnWheel.ts";
import type { Handles } from "./listPage.tsx";

declare const handles: Handles;

/** Parts of a pixel are enough for the browser to draw a text one pixel further. */
const visible = 0.05;

let page: Page;

beforeAll(async () => {
  page = await openTestPage("test/transcript/list.html", { viewport: { width: 1000, height: 800 } });
});

beforeEach(() => page.evaluate(() => handles.reset()));

/** Scrolls as a reader does. */
async function wheel(pixels: number): Promise<void> {
  await page.mouse.move(300, 300);
  await turnWheel(page, pixels);
  await page.evaluate(() => handles.stood());
}

const distanceToEnd = () => page.evaluate(() => handles.list.current!.distanceToEnd);

it("moves no further than the reader scrolls after a flick beyond the drawn rows", async () => {
  const moves = await page.evaluate(async () => {
    handles.show(-3000, 80);
    await handles.stood();
    const found: number[] = [];
    for (let turn = 1; turn <= 12; turn++) {
      handles.scroller().scrollTop += turn % 4 === 0 ? 9000 : -7000 - 311 * turn;
      await handles.stood();
      const text = handles.read();
      found.push(await handles.shiftDuring(() => (handles.scroller().scrollTop -= 40), text));
    }
    return found;
  });
  expect(moves).toEqual(moves.map(() => expect.closeTo(40, 0)));
});

it.each([
  ["a high view", 780],
  ["a low view, which each step leaves", 240],
])("moves in every picture only as far as the reader scrolls, in %s", async (_, height) => {
  const shifts = await page.evaluate(async (high) => {
    const found: number[] = [];
    for (let seed = 1; seed <= 3; seed++) {
      await handles.reset();
      handles.resize(900, high);
      handles.show(-200, 80);
      await handles.stood();
      handles.list.current!.show({ row: "-60", top: 0 });
      await handles.stood();
      found.push(await handles.shiftWhileScrolling(seed, 700));
    }
    return found;
  }, height);
  // The browser tells whole pixels here.
  expect(Math.max(...shifts)).toBeLessThanOrEqual(1);
});

it("goes to the end when the scrollbar is drawn there over rows that were never drawn", async () => {
  const left = await page.evaluate(async () => {
    handles.show(-3000, 80);
    await handles.stood();
    handles.scroller().scrollTop = 1000;
    await handles.stood();
    handles.scroller().scrollTop = handles.scroller().scrollHeight;
    await handles.stood();
    return handles.list.current!.distanceToEnd;
  });
  expect(left).toBeLessThan(1);
});

it("stays at the end when the browser still moves the view after the scrollbar was let go there", async () => {
  const left = await page.evaluate(async () => {
    const view = handles.scroller();
    view.scrollTop = 1000;
    await handles.stood();
    const { right, top, bottom } = view.getBoundingClientRect();
    const point = (clientY: number) => ({ clientX: right - 5, clientY });
    view.dispatchEvent(new PointerEvent("pointerdown", point(top + 100)));
    view.scrollTop += 2000;
    await handles.painted();
    view.dispatchEvent(new PointerEvent("pointerup", point(bottom + 10)));
    await handles.painted();
    view.scrollTop -= 900;
    await handles.stood();
    return handles.list.current!.distanceToEnd;
  });
  expect(left).toBeLessThan(1);
});

it("draws the rows in view first, and those around it before anybody scrolls there", async () => {
  const [atOnce, later] = await page.evaluate(async () => {
    const list = handles.list.current!;
    const rest = () => {
      const rows = [...handles.positions().values()];
      return [-rows[0]!.top, rows.at(-1)!.bottom - list.height];
    };
    handles.show(-3000, 80);
    await handles.stood();
    list.step(true, () => list.show({ row: list.rows[1000]!.id, top: 0 }));
    const first = rest();
    await handles.stood();
    return [first, rest()];
  });
  for (const pixels of atOnce!) expect(pixels).toBeGreaterThan(0);
  expect(Math.min(...atOnce!)).toBeLessThan(500);
  for (const pixels of later!) expect(pixels).toBeGreaterThan(500);
});

describe("the text being read stays where it is", () => {
  it.each([1, 1.25])("while older pages arrive above, at scale %f", async (scale) => {
    await page.evaluate((zoom) => handles.zoom(zoom), scale);
    let worst = 0;
    for (let count = 1; count <= 12; count++) {
      await wheel(count % 3 === 0 ? -100_000 : -1000);
      const shift = await page.evaluate(
        (first) => handles.shiftDuring(() => handles.show(first, 80)),
        count * -30,
      );
      worst = Math.max(worst, shift);
    }
    expect(worst).toBeLessThan(visible);
  });

  it.each(["in the middle", "at the end"])("while rows above grow by parts of a pixel, %s", async (place) => {
    await wheel(place === "at the end" ? 100_000 : -1510);
    const shifts = await page.evaluate(async () => {
      const above = Number([...handles.positions().keys()][0]!.slice(4));
      return [
        await handles.shiftDuring(() => handles.grow(above, 20.3)),
        await handles.shiftDuring(() => handles.grow(above, 31.8)),
        await handles.shiftDuring(() => handles.grow(above, 7.55)),
      ];
    });
    expect(Math.max(...shifts)).toBeLessThan(visible);
  });

  it("while rows come at both ends and others go", async () => {
    await wheel(-1500);
    const shifts = await page.evaluate(async () => [
      await handles.shiftDuring(() => handles.show(-30, 110)),
      await handles.shiftDuring(() => handles.show(-60, 80)),
      await handles.shiftDuring(() => handles.show(30, 140)),
    ]);
    expect(Math.max(...shifts)).toBeLessThan(visible);
  });

  it("while rows above and around it grow, and the view narrows", async () => {
    await wheel(-1510);
    const shifts = await page.evaluate(async () => {
      const drawn = [...handles.positions().keys()].map((label) => Number(label.slice(4)));
      const read = Number(handles.read().slice(4));
      return [
        await handles.shiftDuring(() => handles.grow(read - 1, 32)),
        await handles.shiftDuring(() => {
          for (const row of drawn) if (row !== read) handles.grow(row, 57);
        }),
        await handles.shiftDuring(() => handles.resize(420)),
        await handles.shiftDuring(() => handles.resize(900)),
      ];
    });
    expect(Math.max(...shifts)).toBeLessThan(visible);
  });
});

it.each([
  [1, 200],
  [1.25, 200],
  // The sender's picture.
  [1, 30],
])(
  "keeps what a hand is on its way to in its place, whatever grows, at scale %f and %i px from the left",
  async (scale, x) => {
    await page.evaluate((zoom) => handles.zoom(zoom), scale);
    const aimed = await page.evaluate(async () => {
      await handles.stood();
      return [...handles.positions()].filter(([, { top }]) => top < 600).at(-1)!;
    });
    await page.mouse.move(x, aimed[1].top + 12);
    await page.mouse.move(x, aimed[1].top + 14, { steps: 3 });
    const shift = await page.evaluate((row) => {
      const number = Number(row.slice(4));
      return handles.shiftDuring(() => {
        handles.grow(number - 1, 40);
        handles.grow(number, 1);
        handles.grow(number + 1, 60);
      }, row);
    }, aimed[0]);
    expect(shift).toBeLessThan(1);
    // It was at the end, and goes back there.
    await expect.poll(distanceToEnd).toBeLessThan(1);
  },
);

it("shows a far row where it was asked for, and keeps it there at another width", async () => {
  const tops = await page.evaluate(async () => {
    handles.show(0, 3000);
    await handles.painted();
    handles.list.current!.show({ row: "1234", top: 200 });
    const top = () => handles.positions().get("Row 1234")?.top;
    await handles.painted();
    const jumped = top();
    handles.resize(420);
    await handles.painted();
    return [jumped, top()];
  });
  expect(tops).toEqual([expect.closeTo(200, 0), expect.closeTo(200, 0)]);
});

it("glides to rows above and below in a high window, too, and draws few others for that", async () => {
  const found = await page.evaluate(async () => {
    handles.resize(900, 1400);
    handles.show(-200, 80);
    await handles.stood();
    let most = 0;
    const tops: (number | undefined)[] = [];
    for (const row of [-60, 20, -150]) {
      handles.list.current!.show({ row: String(row), top: 200 }, { duration: 150 });
      for (const start = performance.now(); performance.now() - start < 300; await handles.painted())
        most = Math.max(most, handles.positions().size);
      await handles.stood();
      tops.push(handles.positions().get(`Row ${row}`)?.top);
    }
    return { tops, most };
  });
  expect(found.tops).toEqual(found.tops.map(() => expect.closeTo(200, 0)));
  expect(found.most).toBeLessThan(100);
});

it("stays at the same part of a message that is higher than the view when the width changes", async () => {
  const parts = await page.evaluate(async () => {
    const part = () => {
      const { top, bottom } = handles.positions().get("Row 45")!;
      return -top / (bottom - top);
    };
    handles.resize(300, 200);
    await handles.painted();
    handles.list.current!.show({ row: "45", top: -700 });
    await handles.painted();
    const before = part();
    handles.resize(900, 200);
    await handles.painted();
    return { before, after: part() };
  });
  expect(parts.before).toBeGreaterThan(0.3);
  expect(parts.after).toBeCloseTo(parts.before, 2);
});

it("shows a place that comes from a much higher view", async () => {
  const tops = await page.evaluate(async () => {
    const topOf = async (top: number) => {
      handles.list.current!.show({ row: "40", top });
      await handles.painted();
      return handles.positions().get("Row 40")?.top;
    };
    return [await topOf(5000), await topOf(-5000)];
  });
  expect(tops[0]).toBeGreaterThan(0);
  expect(tops[0]).toBeLessThan(780);
  expect(Math.abs(tops[1]!)).toBeLessThanOrEqual(1);
});

it("brings a row near the end to its place as more comes below, but not as more comes above", async () => {
  const tops = await page.evaluate(async () => {
    const topAfter = async (row: string, change: () => void) => {
      change();
      await handles.painted();
      await handles.painted();
      return handles.positions().get(`Row ${row}`)!.top;
    };
    handles.list.current!.show({ row: "79", top: 100 });
    await handles.painted();
    const atEnd = await topAfter("79", () => handles.grow(79, 2000));
    handles.list.current!.show({ row: "1", top: 500 });
    await handles.painted();
    const before = handles.positions().get("Row 1")!.top;
    return [atEnd, (await topAfter("1", () => handles.show(-30, 80))) - before];
  });
  expect(tops[0]).toBeCloseTo(100, 0);
  expect(Math.abs(tops[1]!)).toBeLessThanOrEqual(1);
});

it("shows a row that arrives later as soon as it is there", async () => {
  const top = await page.evaluate(async () => {
    handles.list.current!.show({ row: "5050", top: 100 });
    await handles.painted();
    handles.show(5000, 5080);
    await handles.painted();
    return handles.positions().get("Row 5050")?.top;
  });
  expect(top).toBeCloseTo(100, 0);
});

it("stays at the end while the last row grows, but doesn't follow new rows by itself", async () => {
  expect(await distanceToEnd()).toBeLessThan(1);
  await page.evaluate(async () => {
    handles.grow(79, 150);
    await handles.painted();
  });
  expect(await distanceToEnd()).toBeLessThan(1);
  expect(await page.evaluate(() => handles.shiftDuring(() => handles.show(0, 81)))).toBeLessThan(visible);
  expect(await distanceToEnd()).toBeGreaterThan(20);
  await page.evaluate(() => handles.list.current!.show("end", { duration: 160 }));
  await expect.poll(distanceToEnd).toBeLessThan(1);
});

it("lets the reader interrupt a movement", async () => {
  await wheel(-2000);
  await page.evaluate(() => handles.list.current!.show("end", { duration: 2000 }));
  await page.waitForTimeout(150);
  await wheel(-300);
  const before = await distanceToEnd();
  await page.waitForTimeout(200);
  expect(await distanceToEnd()).toBe(before);
  expect(before).toBeGreaterThan(100);
});

it("keeps selected rows while they are out of view, and the keyboard working", async () => {
  await page.evaluate(() => {
    const row = [...handles.scroller().querySelectorAll("p")].at(-1)!;
    getSelection()!.selectAllChildren(row);
  });
  await wheel(-4000);
  expect(await page.evaluate(() => getSelection()!.toString().length)).toBeGreaterThan(0);
  await page.evaluate(() => getSelection()!.removeAllRanges());
  await page.evaluate(() => {
    const row = handles.scroller().querySelector("b")!;
    row.tabIndex = 0;
    row.focus({ preventScroll: true });
  });
  await wheel(20_000);
  await page.keyboard.press("Home");
  await expect.poll(() => page.evaluate(() => handles.scroller().scrollTop)).toBe(0);
});
