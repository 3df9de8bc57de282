import type { Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { getsKeyboard } from "../support/getsKeyboard.ts";
import { Pointer } from "../support/Pointer.ts";

declare const program: Program;
/** What happened in the chat list's elements. */
declare const changes: { readonly count: number; readonly lastAt: number };

let page: Page;

beforeAll(async () => {
  page = await openProgram({}, { hasTouch: true });
  await row("Slow Hikers").waitFor();
});

const row = (title: string) => page.getByRole("option").filter({ hasText: title });

async function swipeRight(): Promise<void> {
  const finger = await Pointer.press(page, "finger", { x: 40, y: 400 }, { x: 20 });
  for (let step = 0; step < 9; step++) await finger.move({ x: 20 });
  await finger.release();
}

it("goes back the same way by key, browser, button and finger", async () => {
  const roads: (() => Promise<unknown>)[] = [
    () => page.keyboard.press("Escape"),
    () => page.evaluate(() => history.back()),
    () => page.getByRole("button", { name: "Back" }).click(),
    swipeRight,
  ];
  for (const goBack of roads) {
    await row("Slow Hikers").click();
    await page.getByRole("heading", { name: "Slow Hikers" }).waitFor();
    await goBack();
    await page.getByRole("heading", { name: "Slow Hikers" }).waitFor({ state: "detached" });
    expect(await row("Slow Hikers").isVisible()).toBe(true);
  }
});

it("pulls a chat's row only while the mouse button is down", async () => {
  const { x, y } = (await row("Slow Hikers").boundingBox())!;
  // Out of the row at once, and let go there.
  const mouse = await Pointer.press(page, "mouse", { x: x + 250, y: y + 30 }, { y: 270 });
  await mouse.release();
  await page.mouse.move(x + 250, y + 30);
  await page.mouse.move(x + 100, y + 30, { steps: 5 });
  expect(await page.locator('[style*="translateX"]').count()).toBe(0);
});

it("keeps a field in sight when the on-screen keyboard takes half the window", async () => {
  const size = page.viewportSize()!;
  await page.evaluate(() => program.open("proxyEdit", {}));
  const last = page.getByRole("textbox").last();
  await last.focus();
  await page.setViewportSize({ width: size.width, height: 260 });
  await expect.poll(async () => (await last.boundingBox())!.y).toBeLessThan(240);
  await page.setViewportSize(size);
  await page.keyboard.press("Escape");
  await last.waitFor({ state: "detached" });
});

it("gives the keyboard to what opens, and back", async () => {
  const profile = page.getByRole("button", { name: "Mara Lindqvist" });
  await profile.press("Enter");
  await page.locator('[role="dialog"]:focus').waitFor();
  const settings = page.getByRole("button", { name: "Settings" });
  await settings.press("Enter");
  await page.locator('[tabindex="-1"]:focus').filter({ hasText: "Log Out" }).waitFor();
  await page.keyboard.press("Escape");
  await getsKeyboard(settings);
  // Only the next frame settles what has the keyboard.
  await page.evaluate(() => new Promise(requestAnimationFrame));
  await page.keyboard.press("Escape");
  await getsKeyboard(profile);
  await settings.waitFor({ state: "detached" });
});

it("shows what has the keyboard from the first key on", async () => {
  const profile = page.getByRole("button", { name: "Mara Lindqvist" });
  const ring = () => profile.evaluate((button) => getComputedStyle(button).outlineStyle);
  await page.mouse.click(180, 1);
  await profile.focus();
  expect(await ring()).toBe("none");
  await page.keyboard.press("Shift");
  expect(await ring()).toBe("solid");
});

it("lets the keyboard follow into a chat beside the list, and back to its row", async () => {
  await page.setViewportSize({ width: 1280, height: 800 });
  const list = page.getByRole("listbox");
  await page.getByRole("separator").waitFor();
  await page.getByRole("button", { name: "Search" }).focus();
  await page.keyboard.press("Tab");
  for (let step = 0; step < 3; step++) await page.keyboard.press("ArrowDown");
  await page.keyboard.press("Enter");
  await page.getByRole("main").locator("section:focus").waitFor();
  await page.keyboard.press("Escape");
  await getsKeyboard(list);
  expect(await page.locator("[data-active]").getAttribute("aria-label")).toMatch(/^Slow Hikers/);

  await page.getByRole("button", { name: "Mara Lindqvist" }).press("Enter");
  await page.getByRole("button", { name: "Saved Messages" }).press("Enter");
  await page.getByRole("main").locator("section:focus").waitFor();
  await page.keyboard.press("Escape");
});

it("gives the keyboard to the posts of a channel in which one can't write", async () => {
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.getByRole("separator").waitFor();
  await row("The Canal Courier").click();
  await page.getByRole("button", { name: "Unmute" }).waitFor();
  await page.getByRole("main").locator("section:focus").waitFor();
  await page.keyboard.press("Escape");
});

it("moves the border between the panes without drawing them anew", async () => {
  await page.setViewportSize({ width: 1280, height: 800 });
  const border = page.getByRole("separator");
  await border.waitFor();
  const widthOfList = async () => Math.round((await page.getByRole("listbox").boundingBox())!.width);
  const before = await widthOfList();
  await page.evaluate(() => {
    const changes = { count: 0, lastAt: performance.now() };
    Object.assign(window, { changes });
    new MutationObserver((records) => {
      changes.count += records.length;
      changes.lastAt = performance.now();
    }).observe(document.querySelector('[role="listbox"]')!, {
      subtree: true,
      childList: true,
      characterData: true,
    });
  });
  // Pictures still arrive.
  await page.waitForFunction(() => performance.now() - changes.lastAt > 1000);
  const changesBefore = await page.evaluate(() => changes.count);
  const { x, y } = (await border.boundingBox())!;
  await page.mouse.move(x + 3, y + 300);
  await page.mouse.down();
  await page.mouse.move(x + 43, y + 300, { steps: 10 });
  expect(await widthOfList()).toBe(before + 40);
  await page.mouse.move(x + 500, y + 300, { steps: 10 });
  await page.mouse.up();
  // At most 480.
  expect(await widthOfList()).toBe(before + 70);
  await border.press("ArrowLeft");
  expect(await widthOfList()).toBe(before + 46);
  expect(await page.evaluate(() => changes.count)).toBe(changesBefore);
});

it("shows an open chat as it was when the window goes over to another layout", async () => {
  const phone = { width: 360, height: 800 };
  await page.setViewportSize(phone);
  await row("Oscar Nyström").click();
  const writing = page.locator("[contenteditable=true]");
  await writing.fill("Half a thought");
  await page.locator("section article").last().waitFor();
  await page.evaluate(() =>
    document.querySelector("section article")!.closest("section")!.scrollBy(0, -1500),
  );
  await page.waitForTimeout(500);
  /** Where a message stands in the transcript; without a name the first that begins in view. */
  const position = (name?: string | null) =>
    page.evaluate((wanted) => {
      const messages = [...document.querySelectorAll("section article")];
      const { top } = messages[0]!.closest("section")!.getBoundingClientRect();
      const topOf = (message: Element) => message.getBoundingClientRect().top - top;
      const found = messages.find((message) => (wanted ? message.ariaLabel === wanted : topOf(message) >= 0));
      return { name: found?.ariaLabel, top: found && Math.round(topOf(found)) };
    }, name);
  const before = await position();
  await page.evaluate(() => {
    Object.assign(window, { emptyPictures: 0 });
    const look = () => {
      if (!document.querySelector("section article")) (window as { emptyPictures?: number }).emptyPictures!++;
      requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
  });
  for (const size of [{ width: 1280, height: 800 }, phone]) {
    await page.setViewportSize(size);
    await expect.poll(() => position(before.name)).toEqual(before);
    expect(await writing.textContent()).toBe("Half a thought");
    await getsKeyboard(writing);
  }
  expect(await page.evaluate(() => (window as { emptyPictures?: number }).emptyPictures)).toBe(0);
  await page.getByRole("button", { name: "Back" }).click();
  await row("Oscar Nyström").waitFor();
});

it("leaves a menu where its button was when the window's other layout has another one", async () => {
  const phone = page.viewportSize()!;
  const button = page.getByRole("button", { name: "Add friend/group" });
  const { x } = (await button.boundingBox())!;
  await button.click();
  const menu = page.getByRole("menu");
  await menu.waitFor();
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.getByText("Select a conversation").waitFor();
  expect((await menu.boundingBox())!.x).toBeCloseTo(x, 0);
  await page.keyboard.press("Escape");
  await menu.waitFor({ state: "detached" });
  await page.setViewportSize(phone);
});

it("marks the text of a field with Ctrl+A, and elsewhere not the whole program", async () => {
  const marked = () => page.evaluate(() => getSelection()!.toString().length);
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.evaluate(() => (document.activeElement as HTMLElement | null)?.blur());
  await page.keyboard.press("Control+A");
  expect(await marked()).toBe(0);
  await row("Slow Hikers").click();
  const field = page.getByRole("textbox").last();
  await field.fill("Half a sentence");
  await page.keyboard.press("Control+A");
  await page.keyboard.press("Delete");
  expect(await field.textContent()).not.toContain("sentence");
});
