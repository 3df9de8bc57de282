/*
 * Drives a list in a test page with the wheel and through `handles`, and reports how far the text
 * moves, how long drawing takes and how a fast run goes. Each trial of movement makes its change
 * inside `shiftDuring`, whose result is the shift, and `tell` keeps the worst one of a series. The
 * series start from a freshly opened list, so one doesn't inherit the scroll position of another.
 * The large list comes last and replaces the small one.
 */
import { openBrowser } from "../support/openBrowser.ts";
import { servePages } from "../support/servePages.ts";
import type { Handles } from "../transcript/listPage.tsx";
import { median, type Result } from "./Result.ts";

declare const handles: Handles;

/**
 * The transcript's list over rows of very mixed heights: how far the text being read moves at worst while things
 * change around it, how soon the first picture is there, and how 10,000 rows go by at full speed.
 */
export default async function transcriptList(): Promise<Result[]> {
  const results: Result[] = [];
  const [server, browser] = await Promise.all([servePages(), openBrowser()]);
  try {
    const page = await browser.newPage({ viewport: { width: 1000, height: 800 } });
    await page.goto(server.address("test/transcript/list.html"));
    await page.waitForFunction(() => "handles" in window);
    // The pointer has to be over the list for the wheel to reach it. The pause lets the page
    // scroll and draw before the next step looks at it.
    const wheel = async (pixels: number) => {
      await page.mouse.move(300, 300);
      await page.mouse.wheel(0, pixels);
      await page.waitForTimeout(60);
    };
    // The worst shift counts, not the median: a single visible jump among fifty rounds should miss
    // the target.
    const tell = (what: string, shifts: readonly number[]) =>
      results.push({ what, value: `${Math.max(...shifts).toFixed(2)} px`, target: "at most 1 px" });
    const reopen = () => page.evaluate(() => handles.open(0, 80));

    // The second distance is far more than the rows above can offer, so the list stops at its
    // upper end each time.
    for (const [what, distance] of [
      ["50 older pages put in above", -1100],
      ["the same at the very top", -1_000_000],
    ] as const) {
      const shifts: number[] = [];
      await reopen();
      for (let count = 1; count <= 50; count++) {
        await wheel(distance);
        // The first row goes from -30 in the first round to -1500 in the fiftieth, 30 further up
        // each time.
        shifts.push(
          await page.evaluate((first) => handles.shiftDuring(() => handles.show(first, 80)), -30 * count),
        );
      }
      tell(what, shifts);
    }

    const both: number[] = [];
    const trims: number[] = [];
    const grown: number[] = [];
    await reopen();
    for (let count = 1; count <= 20; count++) {
      await wheel(-700);
      const first = -30 * count;
      // The first round asks for (-30, 130) and then (-45, 90), the second for (-60, 160) and then
      // (-75, 90). So the start moves up in both steps, while the far end grows in one and shrinks
      // in the other.
      both.push(await page.evaluate((at) => handles.shiftDuring(() => handles.show(at, 100 - at)), first));
      trims.push(await page.evaluate((at) => handles.shiftDuring(() => handles.show(at - 15, 90)), first));
      grown.push(
        await page.evaluate(() => {
          // A row that merely touches the edge, with its top or bottom at 0, isn't cut. If no row
          // is cut, nothing grows and the shift is measured without a change.
          const cut = [...handles.positions()].find(([, { top, bottom }]) => top < 0 && bottom > 0)?.[0];
          return handles.shiftDuring(() => cut && handles.grow(Number(cut.slice(4)), 32));
        }),
      );
    }
    tell("older and new rows in one commit", both);
    tell("older rows in, far end trimmed, in one commit", trims);
    tell("a row cut by the upper edge grows by 32 px", grown);

    const narrowed: number[] = [];
    for (let count = 1; count <= 10; count++) {
      await reopen();
      // Even rounds jump to a row, from row 10 in the second round to row 50 in the tenth. Odd
      // rounds scroll up instead, by 900 px in the first and 8,100 px in the ninth.
      const target = count % 2 === 0 ? count * 5 : undefined;
      if (target === undefined) await wheel(-900 * count);
      narrowed.push(
        await page.evaluate(async (row) => {
          if (row !== undefined) handles.list.current!.show({ row: String(row), top: 150 });
          await handles.painted();
          // Chosen before the width changes, since narrowing is what could move it. After a jump
          // it is the row jumped to, after scrolling the one being read.
          const text = row === undefined ? handles.read() : `Row ${row}`;
          const shift = await handles.shiftDuring(() => handles.resize(420), text);
          // Comes after the shift is known, so that widening has no part in it, and gives the next
          // round its 900 px again.
          handles.resize(900);
          await handles.painted();
          return shift;
        }, target),
      );
    }
    tell("the window narrows from 900 to 420 px, after scrolling or a jump", narrowed);

    const opened: number[] = [];
    for (let count = 0; count < 15; count++) opened.push(await reopen());
    results.push({ what: "first picture of 80 rows", value: `${median(opened).toFixed(1)} ms` });

    await page.evaluate(async () => {
      await handles.open(0, 10_000);
      // The run starts from row 0 at the upper edge, and the wait for the picture keeps the work
      // of opening out of its gaps.
      handles.list.current!.show({ row: "0", top: 0 });
      await handles.painted();
    });
    const run = await page.evaluate(() => handles.run(1500));
    results.push(
      { what: "10,000 rows at full speed, gaps over 50 ms", value: `${run.gaps}`, target: "none" },
      { what: "longest gap", value: `${run.longest.toFixed(0)} ms` },
      { what: "blank pictures", value: `${run.blank}`, target: "none" },
      { what: "rows drawn at most", value: `${run.mostRows}` },
    );
  } finally {
    await browser.close();
    await server.close();
  }

  return results;
}
