import type { Locator, Page } from "playwright-core";
import { afterAll, beforeAll, beforeEach, describe, expect, it } from "vitest";
import { type BrowserRun, openBrowser } from "../support/openBrowser.ts";
import { pageAddress } from "../support/pageAddress.ts";

let browser: BrowserRun;
let page: Page;
/** Names of what the bubbles asked for. */
let asked: string[] = [];

beforeAll(async () => {
  browser = await openBrowser();
  page = await browser.newPage({
    viewport: { width: 360, height: 800 },
    hasTouch: true,
    permissions: ["clipboard-read", "clipboard-write"],
  });
  page.on("console", (message) => {
    if (message.type() === "info") asked.push(message.text().split(" ")[0]!);
  });
  const look = "width=360&theme=light&chats=Scrapbook&hold";
  await page.goto(pageAddress(`test/bubbles/index.html?${look}`));
  await page.getByText("Next meeting").waitFor();
});

afterAll(async () => {
  await browser?.close();
});

beforeEach(() => {
  asked = [];
});

const row = (text: string): Locator => page.locator("[data-bubble-row]", { hasText: text }).first();

it("moves nothing when pictures arrive", async () => {
  const places = () =>
    page.evaluate(() =>
      [...document.querySelectorAll("[data-bubble-row]")].map((row) => row.getBoundingClientRect().top),
    );
  const pictures = () => page.locator('img[src^="blob:"]').count();
  // Formulas are drawn by a part of the program that comes late, too.
  await page.locator(".katex").last().waitFor();
  await page.evaluate(() => document.fonts.ready);
  const before = await places();
  expect(await pictures()).toBe(0);
  await page.evaluate(() => dispatchEvent(new Event("pictures")));
  await expect.poll(pictures).toBeGreaterThan(40);
  expect(await places()).toEqual(before);
});

it("keeps a spoiler and all in it covered until it is tapped", async () => {
  const spoiler = row("Everything at once: ").getByRole("button", { name: "•••" });
  const color = () => spoiler.evaluate((element) => getComputedStyle(element).webkitTextFillColor);
  expect(await color()).toBe("rgba(0, 0, 0, 0)");
  await spoiler.click();
  expect(await spoiler.count()).toBe(0);
});

it("copies code, and text that is selected across links, as it was written", async () => {
  await page.getByText("export function greet").first().click();
  const copied = await page.evaluate(() => navigator.clipboard.readText());
  expect(copied).toMatch(/^export function greet.*}$/s);

  const bubble = row("opens on Friday");
  await bubble.getByText("opens on Friday").click({ clickCount: 3 });
  const selected = await page.evaluate(() => getSelection()!.toString().trim());
  expect(selected).toBe("https://example.org/exhibition opens on Friday!");
});

it("opens and folds a long quote", async () => {
  const quote = row("Long quotes fold themselves");
  const height = async () => (await quote.boundingBox())!.height;
  const folded = await height();
  await quote.getByRole("button", { name: "Expand quote" }).click();
  expect(await height()).toBeGreaterThan(folded + 40);
  await quote.getByRole("button", { name: "Collapse" }).click();
  expect(await height()).toBe(folded);
});

describe("a finger on a bubble", () => {
  async function drag(
    dx: number,
    dy = 0,
    restMs = 0,
    target = page.getByText("I'll ask him, he never reads this"),
  ): Promise<void> {
    await target.scrollIntoViewIfNeeded();
    const box = (await target.boundingBox())!;
    const start = { x: box.x + box.width - 20, y: box.y + 5 };
    const touch = await page.context().newCDPSession(page);
    const send = (type: "touchStart" | "touchMove" | "touchEnd", touchPoints: { x: number; y: number }[]) =>
      touch.send("Input.dispatchTouchEvent", { type, touchPoints });
    await send("touchStart", [start]);
    for (let step = 1; step <= 6 && (dx || dy); step++) {
      await send("touchMove", [{ x: start.x + (dx * step) / 6, y: start.y + (dy * step) / 6 }]);
      await page.waitForTimeout(30);
    }
    await page.waitForTimeout(restMs);
    await send("touchEnd", []);
  }

  it.each([
    ["pulled far to the left replies", [-90, 0, 150], ["onReply"]],
    ["pulled a little does nothing", [-40, 0, 150], []],
    ["pulled to the right does nothing", [90, 0, 150], []],
    ["resting there opens the menu", [0, 0, 700], ["onShowActions"]],
  ] as const)("%s", async (_, [dx, dy, restMs], expected) => {
    await drag(dx, dy, restMs);
    await page.waitForTimeout(250);
    await expect.poll(() => asked).toEqual(expected);
  });

  it("taps a reaction right after swiping its message", async () => {
    const message = page.locator("[data-bubble-row]:has([aria-pressed])").first();
    await drag(-90, 0, 150, message.locator("[aria-pressed]").first().locator("xpath=../../.."));
    await page.waitForTimeout(250);
    await message.locator("[aria-pressed]").first().tap();
    await expect.poll(() => asked).toEqual(["onReply", "onToggleReaction"]);
  });
});

it("offers the menu to the right mouse button", async () => {
  await row("Three boats").getByText("Three boats").click({ button: "right" });
  await expect.poll(() => asked).toEqual(["onShowActions"]);
});

it("makes a bubble no wider than its text when the time stands below", async () => {
  const room = await page.getByText("Edited and seen by many").evaluate((lines) => {
    const text = document.createRange();
    text.selectNode(lines.firstChild!);
    return lines.getBoundingClientRect().right - text.getBoundingClientRect().right;
  });
  expect(room).toBeLessThan(4);
});

it("covers no reaction with the time", async () => {
  const covered = await page.evaluate(
    () =>
      [...document.querySelectorAll("[data-bubble-row]")].flatMap((row) => {
        const time = [...row.querySelectorAll("span")].findLast((part) =>
          /^\d\d:\d\d$/.test(part.textContent),
        );
        const at = time?.getBoundingClientRect();
        return [...row.querySelectorAll<HTMLElement>("[aria-pressed]")].filter((reaction) => {
          const { left, right, top, bottom } = reaction.getBoundingClientRect();
          return at && left < at.right && right > at.left && top < at.bottom && bottom > at.top;
        });
      }).length,
  );
  expect(covered).toBe(0);
});

it("keeps what a hostile message does inside its own bubble", async () => {
  expect(await page.getByText("This one can't be drawn at all").count()).toBe(1);
  const outside = await page.evaluate(
    () =>
      [...document.querySelectorAll("[data-bubble-row]")].filter((row) => {
        const { left, right } = row.querySelector("[data-bubble-row] > :last-child")!.getBoundingClientRect();
        return left < 0 || right > 360 || row.scrollWidth > 360;
      }).length,
  );
  expect(outside).toBe(0);
});
