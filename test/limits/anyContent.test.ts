/*
 * Draws the heaviest messages that the schema allows in a real browser and checks that each takes
 * limited work and raises no error. One page with one open chat serves all tests, so messages pile
 * up in it. `show` hands a message to the program within the page, goes to the end of the list and
 * gives the difference of a running total of work, while listeners gather the page's errors in a
 * shared list.
 */
import type { Page } from "playwright-core";
import { beforeAll, beforeEach, expect, it } from "vitest";
import type { MessageContent, message } from "../../protocol/generated/td.ts";
import schema from "../../protocol/generated/tdSchema.json";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { heavyContents } from "./contents.ts";
import { extremes, worstObject } from "./worstObject.ts";

/**
 * Exists only within the page, so it can be used only in functions given to `evaluate`.
 */
declare const program: Program;

/** Milliseconds of work for one message, with that of the simulated Telegram. What has no limit takes many seconds. */
const longestWork = 1500;

/** All ways to be too much: `ZELK_EXTREMES=all`. */
const shapes =
  process.env.ZELK_EXTREMES === "all" ? (["wide", "long", "deep", "odd"] as const) : (["wide"] as const);

let page: Page;
let workSoFar: () => Promise<number>;
const errors: string[] = [];

beforeAll(async () => {
  page = await openProgram({ isOpenWorld: true });
  page.on("pageerror", (error) => errors.push(error.stack ?? error.message));
  page.on("console", (message) => {
    // Its pictures aren't anywhere.
    if (message.type() === "error" && !message.text().includes("404")) errors.push(message.text());
  });
  const session = await page.context().newCDPSession(page);
  // Other programs of the machine have no part in it.
  await session.send("Performance.enable", { timeDomain: "threadTicks" });
  workSoFar = async () => {
    const { metrics } = await session.send("Performance.getMetrics");
    // The browser counts in seconds since the start, hence the factor: 0.25 becomes 250 ms. Only
    // the difference of two readings says something about one message.
    return 1000 * metrics.find(({ name }) => name === "TaskDuration")!.value;
  };
  await page.getByRole("option", { name: /^Slow Hikers/ }).click();
  await page.getByRole("heading", { name: "Slow Hikers" }).waitFor();
});

beforeEach(() => {
  // Emptied and not replaced, as the listeners keep adding to this array. It also drops what came
  // up while the program was opening.
  errors.length = 0;
});

/** The message comes, and the reader goes to it. Gives the work that it took. */
async function show(content: object, more: Partial<message> = {}): Promise<number> {
  const before = await workSoFar();
  await page.evaluate(
    async (fields) => {
      program.receive("Slow Hikers", fields);
      // Gives the program a frame to take in the message, so that the End key finds it in the
      // list.
      await new Promise(requestAnimationFrame);
      const list = document.querySelector<HTMLElement>("section[aria-label]")!;
      list.focus();
      list.dispatchEvent(new KeyboardEvent("keydown", { key: "End", bubbles: true, cancelable: true }));
      // The work is read after this, so drawing that takes a few frames is still counted.
      for (let frame = 0; frame < 4; frame++) await new Promise(requestAnimationFrame);
    },
    { content: content as MessageContent, ...more },
  );
  return (await workSoFar()) - before;
}

it.each(Object.entries(heavyContents))("draws the beginning of %s", async (_, content) => {
  expect(await show(content)).toBeLessThan(longestWork);
  expect(errors).toEqual([]);
});

it("shows more of a long list when asked, and leaves the keyboard with it", async () => {
  await show(heavyContents["a list of three thousand tasks"]!);
  const last = page.locator("[data-bubble-row]").last();
  await last.getByText("0/3000").waitFor();
  const tasks = last.getByRole("checkbox");
  const before = await tasks.count();
  await last.getByRole("button", { name: "Expand" }).press("Enter");
  // With 100 boxes at first, more than 180 have to be there afterwards. The rest may stay hidden,
  // which is why the next step still finds an "Expand" button.
  await expect.poll(() => tasks.count()).toBeGreaterThan(1.8 * before);
  expect(
    await last.getByRole("button", { name: "Expand" }).evaluate((it) => it === document.activeElement),
  ).toBe(true);
});

it.each(["ReplyMarkup", "messageInteractionInfo"])(
  "draws all that can stand below a message: %s",
  async (name) => {
    const words = {
      "@type": "messageText",
      text: { "@type": "formattedText", text: "Choose", entities: [] },
    };
    // A union is drawn once for each of its types, while a name that isn't a union stands for
    // itself.
    for (const type of name in schema.unions ? schema.unions[name as "ReplyMarkup"] : [name]) {
      const below = worstObject(type, extremes.wide);
      const more = name === "ReplyMarkup" ? { reply_markup: below } : { interaction_info: below };
      expect(await show(words, more as object)).toBeLessThan(longestWork);
    }
    expect(errors).toEqual([]);
  },
);

it.each(shapes)("draws every kind of content there is, however %s", async (shape) => {
  // Slow types are gathered instead of ending the test at the first, so one run names them all
  // with their times.
  const slow: string[] = [];
  for (const type of schema.unions.MessageContent) {
    const work = await show(worstObject(type, extremes[shape]));
    if (work > longestWork) slow.push(`${type}: ${Math.round(work)} ms`);
  }
  // Compared together, so that a failure shows the slow types and the errors at once.
  expect({ slow, errors }).toEqual({ slow: [], errors: [] });
});
