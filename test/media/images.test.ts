import type { Page } from "playwright-core";
import { beforeAll, beforeEach, expect, it } from "vitest";
import { openPage } from "../support/openPage.ts";
import { Pointer } from "../support/Pointer.ts";
import { pageAddress } from "../support/pageAddress.ts";
import type { Handles } from "./imagesPage.tsx";

declare const handles: Handles;

let page: Page;

beforeAll(async () => {
  page = await openPage({ viewport: { width: 400, height: 800 }, hasTouch: true });
});

beforeEach(async () => {
  await page.goto(pageAddress("test/media/images.html"));
  await page.getByAltText("Sample 2").click();
  await drawn("2 / 7");
});

const viewer = () => page.locator("[data-modal]");
const current = () => page.locator("[data-image-page=current]");

/** The counter says so, and the page shows the picture itself, standing still. */
async function drawn(name: string): Promise<void> {
  await page.getByText(name, { exact: true }).waitFor();
  await current().getByRole("img", { name: "Image" }).waitFor();
  await page.waitForFunction(() => document.getAnimations().length === 0);
}

/** The brightest point of what the window shows. */
async function brightPoint(): Promise<{ x: number; y: number }> {
  const shot = (await page.screenshot()).toString("base64");
  return page.evaluate(async (data) => {
    const picture = new Image();
    picture.src = `data:image/png;base64,${data}`;
    await picture.decode();
    const context = new OffscreenCanvas(picture.width, picture.height).getContext("2d")!;
    context.drawImage(picture, 0, 0);
    const { data: pixels } = context.getImageData(0, 0, picture.width, picture.height);
    const found = { x: 0, y: 0, count: 0 };
    // Below the buttons, which are white too.
    for (let at = 80 * picture.width; at < picture.width * picture.height; at++) {
      if (Math.min(pixels[at * 4]!, pixels[at * 4 + 1]!, pixels[at * 4 + 2]!) < 200) continue;
      found.x += at % picture.width;
      found.y += Math.floor(at / picture.width);
      found.count += 1;
    }
    return { x: found.x / found.count, y: found.y / found.count };
  }, shot);
}

it("turns pages by key and finger, and stops at the ends", async () => {
  await page.keyboard.press("ArrowLeft");
  await page.keyboard.press("ArrowLeft");
  await drawn("1 / 7");
  const finger = await Pointer.press(page, "finger", { x: 300, y: 400 });
  for (let step = 0; step < 5; step++) await finger.move({ x: -20 });
  await finger.release();
  await drawn("2 / 7");
  const slow = await Pointer.press(page, "finger", { x: 300, y: 400 });
  for (let step = 0; step < 5; step++) await slow.move({ x: -20 });
  await slow.release(500);
  await drawn("2 / 7");
});

it("never shows an empty page while it turns them quickly", async () => {
  // What slides away must still be there, which doesn't take long.
  const pages = await page.evaluate(async () => {
    for (const key of ["ArrowRight", "ArrowRight"])
      document.activeElement!.dispatchEvent(new KeyboardEvent("keydown", { key, bubbles: true }));
    await new Promise((resolve) => setTimeout(resolve));
    return document.querySelectorAll("[data-image-page]").length;
  });
  expect(pages).toBe(4);
  await drawn("4 / 7");
  await expect.poll(() => page.locator("[data-image-page]").count()).toBe(3);
});

it("keeps the point under the pointer while the wheel zooms, and is sharp then", async () => {
  const point = await brightPoint();
  expect(Math.hypot(point.x - 100, point.y - 325)).toBeLessThan(2);
  await page.mouse.move(point.x, point.y);
  for (let turn = 0; turn < 20; turn++) await page.mouse.wheel(0, -100);
  await current().locator("img[data-whole]").waitFor();
  const zoomed = await brightPoint();
  expect(Math.hypot(zoomed.x - point.x, zoomed.y - point.y)).toBeLessThan(6);
  // Neither keys nor fingers leave a picture that is looked at closely.
  await page.keyboard.press("ArrowRight");
  await drawn("2 / 7");
  for (let turn = 0; turn < 20; turn++) await page.mouse.wheel(0, 100);
  await current().locator("img[data-whole]").waitFor({ state: "detached" });
  await page.keyboard.press("ArrowRight");
  await drawn("3 / 7");
});

it("zooms with two fingers or two taps, and back to the whole picture", async () => {
  const session = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", ...xs: number[]) =>
    session.send("Input.dispatchTouchEvent", {
      type,
      touchPoints: xs.map((x, id) => ({ x, y: 400, id })),
    });
  const scale = () =>
    current()
      .locator("canvas")
      .evaluate((picture) => picture.getBoundingClientRect().width / innerWidth);
  const pinch = async (from: number, to: number) => {
    await touch("touchStart", 200 - from, 200 + from);
    for (let step = 1; step <= 4; step++) {
      const spread = from + ((to - from) * step) / 4;
      await touch("touchMove", 200 - spread, 200 + spread);
    }
    await touch("touchEnd");
  };
  await pinch(40, 120);
  await expect.poll(scale).toBeCloseTo(3, 1);
  await pinch(120, 20);
  await expect.poll(scale).toBe(1);
  await page.mouse.dblclick(200, 400);
  await expect.poll(scale).toBeCloseTo(2.5, 1);
  await page.mouse.dblclick(200, 400);
  await expect.poll(scale).toBe(1);
  await page.keyboard.press("ArrowRight");
  await drawn("3 / 7");
});

it("closes when the picture is pulled far enough, by Escape and by Back", async () => {
  const pull = async (y: number) => {
    const finger = await Pointer.press(page, "finger", { x: 200, y: 400 });
    await finger.move({ y: y / 2 });
    await finger.move({ y: y / 2 });
    await finger.release();
  };
  await pull(110);
  await page.waitForTimeout(50);
  expect(await viewer().count()).toBe(1);
  await pull(-112);
  await viewer().waitFor({ state: "detached" });
  for (const close of [() => page.keyboard.press("Escape"), () => page.evaluate(() => history.back())]) {
    await page.getByAltText("Sample 1").click();
    await drawn("1 / 7");
    await close();
    await viewer().waitFor({ state: "detached" });
  }
});

it("loads no neighbour in full before it is looked at, if its user wants to load little", async () => {
  await page.goto(pageAddress("test/media/images.html?frugal"));
  await page.getByAltText("Sample 3").click();
  await drawn("3 / 7");
  expect(await page.evaluate(() => handles.asked())).not.toContain(4);
  await page.keyboard.press("ArrowRight");
  await drawn("4 / 7");
  expect(await page.evaluate(() => handles.asked())).not.toContain(5);
});

it("says that a picture doesn't come, and tries again", async () => {
  await page.evaluate(() => handles.lose(5, true));
  for (let turn = 0; turn < 3; turn++) await page.keyboard.press("ArrowRight");
  await page.getByText("Download failed").waitFor();
  await page.evaluate(() => handles.lose(5, false));
  await page.getByRole("button", { name: "Try again" }).click();
  await drawn("5 / 7");
});

it("says whether the picture was saved", async () => {
  const save = page.getByRole("button", { name: "Save Image" });
  await save.click();
  await page.getByText("Image saved").waitFor();
  await page.evaluate(() => handles.answerSaving("notEnoughSpace"));
  await save.click();
  await page.getByText("Couldn't save: Not enough space for storage.").waitFor();
});

it("shows one picture without a counter, wherever it should begin", async () => {
  await page.keyboard.press("Escape");
  await viewer().waitFor({ state: "detached" });
  await page.getByText("Only one").click();
  await current().getByRole("img", { name: "Image" }).waitFor();
  expect(await page.getByText(" / ").count()).toBe(0);
});
