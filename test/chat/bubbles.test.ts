import type { Locator, Page } from "playwright-core";
import { beforeAll, beforeEach, describe, expect, it } from "vitest";
import { afterReading } from "../support/afterReading.ts";
import { openPage } from "../support/openPage.ts";
import { Pointer } from "../support/Pointer.ts";
import { pageAddress } from "../support/pageAddress.ts";

let page: Page;
/** Names of what the bubbles asked for. */
let asked: string[] = [];

beforeAll(async () => {
  page = await openPage({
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

beforeEach(() => {
  asked = [];
});

const row = (text: string): Locator => page.locator("[data-bubble-row]", { hasText: text }).first();

it("moves nothing when pictures arrive", async () => {
  const positions = () =>
    page.evaluate(() =>
      [...document.querySelectorAll("[data-bubble-row]")].map((row) => row.getBoundingClientRect().top),
    );
  const pictures = () => page.locator('img[src^="blob:"]').count();
  // Formulas are drawn by a part of the program that comes late, too.
  await page.locator(".katex").last().waitFor();
  await page.evaluate(() => document.fonts.ready);
  const before = await positions();
  expect(await pictures()).toBe(0);
  await page.evaluate(() => dispatchEvent(new Event("pictures")));
  await expect.poll(pictures).toBeGreaterThan(40);
  expect(await positions()).toEqual(before);
});

it("keeps a spoiler and all in it covered until it is tapped", async () => {
  const spoiler = row("Everything at once: ").getByRole("button", { name: "•••" });
  const color = () => spoiler.evaluate((element) => getComputedStyle(element).webkitTextFillColor);
  expect(await color()).toBe("rgba(0, 0, 0, 0)");
  await spoiler.click();
  expect(await spoiler.count()).toBe(0);
});

it("keeps a picture that was sent as a spoiler covered until it is tapped", async () => {
  const message = row("A secret picture");
  // No file of it is shown, only the tiny picture that came with the message.
  const pictures = message.locator('img[src^="blob:"]:not([alt="Ana"])');
  await message.getByRole("button", { name: "Spoiler" }).click();
  expect(asked).toEqual([]);
  await expect.poll(() => pictures.count()).toBeGreaterThan(0);
  await message.getByRole("button", { name: "Image" }).click();
  expect(asked).toEqual(["onOpenImage"]);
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

it("asks before it follows a link that reads like another address, and doesn't take Enter for an answer", async () => {
  const link = page.getByRole("link", { name: "www.bank.example" });
  await link.press("Enter");
  const question = page.getByRole("alertdialog");
  expect(await question.innerText()).toContain("bank.example.evil.example/login");
  expect(await page.locator(":focus").innerText()).toBe("Cancel");
  await afterReading(page);
  await page.keyboard.press("Enter");
  await question.waitFor({ state: "detached" });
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
  async function touch(target: Locator, pull = 0): Promise<Pointer> {
    await target.scrollIntoViewIfNeeded();
    const box = (await target.boundingBox())!;
    return Pointer.press(page, "finger", { x: box.x + box.width - 20, y: box.y + 5 }, { x: pull });
  }
  async function swipe(target: Locator, pull: number): Promise<void> {
    const finger = await touch(target, pull / 3);
    for (let step = 1; step < 3; step++) await finger.move({ x: pull / 3 });
    // Without a rest it would be a flick, for which less is enough.
    await finger.release(150);
    // A bubble that returns takes no taps.
    await page.waitForTimeout(250);
  }
  const text = "I'll ask him, he never reads this";
  const message = () => page.getByText(text);

  it.each([
    ["pulled far to the left replies", text, -90, ["onReply"]],
    ["pulled a little does nothing", text, -40, []],
    ["pulled to the right does nothing", text, 90, []],
    ["of a message that wasn't sent does nothing", "It never got there", -90, []],
  ])("%s", async (_, pulled, pull, expected) => {
    await swipe(page.getByText(pulled), pull);
    await expect.poll(() => asked).toEqual(expected);
  });

  it("resting there opens the menu", async () => {
    const finger = await touch(message());
    await expect.poll(() => asked).toEqual(["onShowActions"]);
    await finger.release();
  });

  it("opens the menu of what it touched, though that was drawn anew since", async () => {
    const menu = page.waitForEvent("console", (message) => message.text().startsWith("onShowActions"));
    const picture = page.locator("[data-video] img").first();
    const finger = await touch(picture);
    await picture.evaluate((element) => element.replaceWith(element.cloneNode()));
    expect((await menu).text()).toMatch(/ video\b/);
    await finger.release();
  });

  it("taps a reaction right after swiping its message", async () => {
    const reaction = page.locator("[data-bubble-row] [aria-pressed]").first();
    await swipe(reaction.locator("xpath=../../.."), -90);
    await reaction.tap();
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

it("shows the reactions to a call", async () => {
  expect(await row("01:15").locator("[aria-pressed]").allTextContents()).toEqual(["👍1", "🔥3", "😁9"]);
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

it("says of everything that was forwarded where it came from, and shows what its words mean", async () => {
  const all = page.locator("[data-bubble-row]", { hasText: "Forwarded from The Blue Door" });
  expect(await all.count()).toBe(18);
  expect(await all.locator('[aria-pressed="true"]').count()).toBe(18);
  // Without words are a photo and a sticker of each side.
  expect(await all.getByText("How are you?").count()).toBe(14);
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
