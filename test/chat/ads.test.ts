import type { Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import { openTestPage } from "../support/openTestPage.ts";
import { turnWheel } from "../support/turnWheel.ts";
import type { Handles } from "./screenPage.tsx";

declare const handles: Handles;

const channel = "Slow Kitchen";
let page: Page;

beforeAll(async () => {
  page = await openTestPage("test/chat/screen.html?ads", { viewport: { width: 400, height: 800 } });
});

async function open(): Promise<void> {
  await page.evaluate((name) => handles.open(name), channel);
  await page.waitForFunction(() => handles.scroller()?.querySelector("[data-bubble-row]"));
  await page.evaluate(() => handles.stood());
}

/** Scrolls up until an ad begins just below the upper edge. */
async function findAd(): Promise<void> {
  const top = () =>
    page.evaluate(() => {
      const tops = [...handles.scroller()!.querySelectorAll("article[aria-label^=Sponsored]")].map(
        (ad) => ad.getBoundingClientRect().top - handles.scroller()!.getBoundingClientRect().top,
      );
      return tops.find((top) => top < 600);
    });
  await page.mouse.move(200, 400);
  for (let turn = 0; turn < 40 && (await top()) === undefined; turn++) await scroll(-300);
  await scroll((await top())! - 20);
}

async function scroll(pixels: number): Promise<void> {
  await turnWheel(page, pixels);
  await page.evaluate(() => handles.stood());
}

/** The first post that begins in the view, and where. */
const reading = () =>
  page.evaluate(() => {
    const { top } = handles.scroller()!.getBoundingClientRect();
    const rows = [...handles.scroller()!.querySelectorAll("[data-bubble-row]")];
    const row = rows.find((post) => post.getBoundingClientRect().top >= top)!;
    return { post: row.closest("article")!.ariaLabel, top: row.getBoundingClientRect().top };
  });

async function expectReading({ post, top }: Awaited<ReturnType<typeof reading>>): Promise<void> {
  const now = await reading();
  expect(now.post).toBe(post);
  expect(Math.abs(now.top - top)).toBeLessThan(2);
}

it("comes back to where an ad was read", async () => {
  await open();
  await findAd();
  const before = await reading();
  await page.evaluate(() => handles.close());
  await open();
  await expectReading(before);
});

it("brings ads back only where nobody looks", async () => {
  const ads = page.getByRole("article", { name: "Sponsored" });
  const before = await reading();
  await page.evaluate(() => handles.setCleanMode(true));
  await ads.first().waitFor({ state: "detached" });
  await page.evaluate(() => handles.stood());
  await expectReading(before);
  await page.evaluate(() => handles.setCleanMode(false));
  await page.evaluate(() => handles.stood());
  await expectReading(before);
  await findAd();
  await ads.getByRole("button").first().click();
  await page.locator(`section[aria-label]:not([aria-label="${channel}"])`).waitFor();
});
