/*
 * Puts the image editor through a large photo in a real browser: opening, painting 200 strokes,
 * undoing one and saving. The photo is made in the page and then served back to it by a route. A
 * loop in the page records the length of each frame in the global `watch`, and `timed` empties
 * that record before each step and collects it afterwards. So watchFrames must run before the
 * first `timed`, and the steps build on each other: there must be strokes before the undo and the
 * saving can show their cost.
 */
import type { Page } from "playwright-core";
import type { Handles } from "../imageEditor/editorPage.tsx";
import { openBrowser } from "../support/openBrowser.ts";
import { servePages } from "../support/servePages.ts";
import { format, median, type Result } from "./Result.ts";

declare const handles: Handles;
declare const watch: { frames: number[] };

const strokes = 200;
const points = 500;

/** A photo of 24 megapixels that is opened, painted all over and saved. */
export default async function imageEditor(): Promise<Result[]> {
  const [server, browser] = await Promise.all([servePages(), openBrowser()]);
  try {
    const page = await browser.newPage();
    await page.goto(server.address("test/imageEditor/editor.html"));
    await page.waitForFunction(() => "handles" in window);
    const photo = await makePhoto(page);
    // Registered before the editor opens the photo, since a route only answers requests that come
    // after it.
    await page.route("**/file/photo", (route) => route.fulfill({ body: photo }));
    await watchFrames(page);

    const opening = await timed(page, async () => {
      await page.evaluate(() => handles.open("/photo"));
      await page.locator("[data-crop]").waitFor();
    });
    await page.getByRole("button", { name: "Brush" }).click();
    // With all 500 points in one step each of these 199 strokes takes a single frame. They are
    // only the load for what follows.
    await paint(page, strokes - 1, points);
    // The last stroke grows by 4 points a frame, so it is measured over about 125 frames.
    const painting = await timed(page, () => paint(page, 1, 4));
    const undoing = await timed(page, () => page.getByRole("button", { name: "Undo" }).click());
    const saving = await timed(page, async () => {
      // The click only starts the saving; it is over when the page has a result.
      await page.getByRole("button", { name: "Done" }).click();
      await page.waitForFunction(() => handles.results.length > 0);
    });

    const longest = ({ frames }: Timed) => format(Math.max(...frames), "ms");
    const target = "under 50 ms";
    return [
      { what: "24 megapixels on screen after", value: format(opening.ms, "ms") },
      { what: "longest frame meanwhile", value: longest(opening), target },
      {
        what: `frame while stroke ${strokes} of ${points} points grows, median`,
        value: format(median(painting.frames), "ms"),
        target: "17 ms",
      },
      { what: "the longest", value: longest(painting), target },
      { what: "longest frame while it is taken back", value: longest(undoing) },
      { what: "24 megapixels with all strokes saved after", value: format(saving.ms, "ms") },
      { what: "longest frame meanwhile", value: longest(saving), target },
    ];
  } finally {
    await browser.close();
    await server.close();
  }
}

interface Timed {
  readonly ms: number;
  readonly frames: readonly number[];
}

/**
 * Runs one step and gives its duration with the frames drawn meanwhile. The time is taken on
 * Node's clock, so it includes the way to the browser and back; the pause for the last frame isn't
 * in it.
 */
async function timed(page: Page, run: () => Promise<unknown>): Promise<Timed> {
  await page.evaluate(() => {
    watch.frames = [];
  });
  const start = performance.now();
  await run();
  const ms = performance.now() - start;
  // The last frame must have ended.
  await page.waitForTimeout(100);
  return { ms, frames: await page.evaluate(() => watch.frames) };
}

async function watchFrames(page: Page): Promise<void> {
  await page.evaluate(() => {
    // This local object becomes the global of the same name, which `timed` reaches from later
    // calls.
    const watch = { frames: [] as number[] };
    Object.assign(window, { watch });
    let last = performance.now();
    const next = () => {
      const now = performance.now();
      // Looks up `watch.frames` anew each time, because `timed` puts a new array there; a
      // reference kept from the start would fill the old one.
      watch.frames.push(now - last);
      last = now;
      requestAnimationFrame(next);
    };
    requestAnimationFrame(next);
  });
}

/** Long strokes by a hand that makes so many steps in each frame. */
async function paint(page: Page, count: number, stepsInFrame: number): Promise<void> {
  await page.evaluate(
    async ([count, points, stepsInFrame]) => {
      // Made-up pointers can't be captured.
      Element.prototype.setPointerCapture = () => {};
      const area = document.querySelector("[role=application]")!;
      const box = document.querySelector("[data-crop]")!.getBoundingClientRect();
      // Sine and cosine stay between -1 and 1, so each point lies between 10% and 90% of the
      // picture's width and height. The stroke's number shifts the curve, which spreads the
      // strokes over the picture.
      const event = (type: string, stroke: number, point: number, coalescedEvents: PointerEvent[] = []) =>
        new PointerEvent(type, {
          bubbles: true,
          pointerId: 1,
          clientX: box.left + box.width * (0.5 + 0.4 * Math.sin(point / 9 + stroke)),
          clientY: box.top + box.height * (0.5 + 0.4 * Math.cos(point / 7 + stroke * 2)),
          coalescedEvents,
        });
      for (let stroke = 0; stroke < count; stroke++) {
        area.dispatchEvent(event("pointerdown", stroke, 0));
        for (let point = 1; point < points; point += stepsInFrame) {
          const steps = Array.from({ length: stepsInFrame }, (_, step) =>
            event("pointermove", stroke, point + step),
          );
          // Like a real pointer event that stands for several: it has the place of the last step
          // and carries all of them in its list. With 4 steps from point 1 it is at point 4.
          area.dispatchEvent(event("pointermove", stroke, point + stepsInFrame - 1, steps));
          // One event a frame, so that the editor has to draw each stage.
          await new Promise(requestAnimationFrame);
        }
        area.dispatchEvent(event("pointerup", stroke, points));
      }
    },
    [count, points, stepsInFrame] as const,
  );
}

/** As hard to compress as a photo is. */
async function makePhoto(page: Page): Promise<Buffer> {
  const address = await page.evaluate(() => {
    const canvas = document.createElement("canvas");
    // 6,000 times 4,000 are the 24 million pixels.
    Object.assign(canvas, { width: 6000, height: 4000 });
    const context = canvas.getContext("2d")!;
    for (let spot = 0; spot < 60_000; spot++) {
      context.fillStyle = `hsl(${spot % 360} 50% ${20 + (spot % 60)}%)`;
      context.fillRect(Math.random() * 6000, Math.random() * 4000, 20 + (spot % 90), 10 + (spot % 70));
    }
    return canvas.toDataURL("image/jpeg", 0.9);
  });
  // What follows the comma of a data URL is the content, and base64 itself has no commas.
  return Buffer.from(address.split(",")[1]!, "base64");
}
