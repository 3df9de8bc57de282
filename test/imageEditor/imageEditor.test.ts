import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { beforeAll, beforeEach, expect, it } from "vitest";
import { Deferred } from "../../src/base/Deferred.ts";
import { openPage } from "../support/openPage.ts";
import { pageAddress } from "../support/pageAddress.ts";
import type { Handles } from "./editorPage.tsx";

declare const handles: Handles;

let page: Page;
const pictures = new Map<string, Buffer>();

beforeAll(async () => {
  page = await openPage({ viewport: { width: 900, height: 700 } });
  await page.route("**/file/*", (route) => {
    const body = pictures.get(route.request().url().split("/").at(-1)!);
    return route.fulfill(body ? { body } : { status: 404 });
  });
  await page.goto(pageAddress("test/imageEditor/editor.html"));
  pictures.set("photo", withPlace(await quarters(1600, 1200, "image/jpeg")));
  pictures.set("clear", await quarters(200, 100, "image/png"));
  pictures.set("thread", await quarters(6000, 20, "image/png"));
  pictures.set("heic", readFileSync(join(import.meta.dirname, "sample.heic")));
  pictures.set("broken", Buffer.from("nothing"));
});

beforeEach(async () => {
  await page.goto(pageAddress("test/imageEditor/editor.html"));
  await page.waitForFunction(() => "handles" in window);
});

/** Red, green and blue, from the upper left quarter on; the fourth is transparent, or black. */
async function quarters(width: number, height: number, type: string): Promise<Buffer> {
  const address = await page.evaluate(
    ([width, height, type]) => {
      const canvas = document.createElement("canvas");
      Object.assign(canvas, { width, height });
      const context = canvas.getContext("2d")!;
      ["#f00", "#0f0", "#00f"].forEach((color, at) => {
        context.fillStyle = color;
        context.fillRect(((at % 2) * width) / 2, (Math.floor(at / 2) * height) / 2, width / 2, height / 2);
      });
      return canvas.toDataURL(type);
    },
    [width, height, type] as const,
  );
  return Buffer.from(address.split(",")[1]!, "base64");
}

/** The same JPEG with what a camera writes into it. */
function withPlace(jpeg: Buffer): Buffer {
  const note = Buffer.from("Exif\0\0 N 52 31 12");
  const head = Buffer.from([0xff, 0xe1, 0, note.length + 2]);
  return Buffer.concat([jpeg.subarray(0, 2), head, note, jpeg.subarray(2)]);
}

const red = "400";
const green = "040";
const blue = "004";
const black = "000";
const white = "444";

async function open(name: string, isAvatar = false): Promise<void> {
  await page.evaluate(([name, isAvatar]) => handles.open(`/${name}`, isAvatar), [name, isAvatar] as const);
  await page.locator("[data-crop]").waitFor();
  await page.waitForFunction(() => document.getAnimations().length === 0);
}

const press = (name: string) => page.getByRole("button", { name, exact: true }).click();

/** Drags through points that are given as fractions of the crop. */
async function drag(...points: [number, number][]): Promise<void> {
  const box = (await page.locator("[data-crop]").boundingBox())!;
  const [first, ...rest] = points.map(([x, y]) => [box.x + x * box.width, box.y + y * box.height] as const);
  await page.mouse.move(...first!);
  await page.mouse.down();
  for (const point of rest) await page.mouse.move(...point, { steps: 5 });
  await page.mouse.up();
}

/** Colours on the screen, at places that are given as fractions of the crop. */
async function seen(...points: [number, number][]): Promise<string[]> {
  const picture = (await page.locator("[data-crop]").screenshot()).toString("base64");
  return page.evaluate(([picture, points]) => handles.colorsOf(picture, points), [picture, points] as const);
}

/** Where a point of a picture is after so many quarter turns clockwise. */
const turnedPoint = ([x, y]: [number, number], turns: number): [number, number] =>
  turns === 0 ? [x, y] : turnedPoint([1 - y, x], turns - 1);

async function saved(...points: [number, number][]) {
  await press("Done");
  await page.waitForFunction(() => handles.results.length > 0);
  return page.evaluate((points) => handles.look(handles.results.at(-1)!, points), points);
}

it("gives a file that shows what the screen showed, and nothing else", async () => {
  await open("photo");
  await press("Obscure");
  await drag([0.1, 0.25], [0.4, 0.25]);
  await press("Brush");
  await drag([0.6, 0.75], [0.9, 0.75]);
  await drag([0.75, 0.25], [0.75, 0.25]);
  await press("Undo");
  await press("Rotate");
  await press("Crop");
  // The right half: what was the upper one.
  await drag([0, 0], [0.5, 0]);
  const points: [number, number][] = [
    [0.5, 0.25],
    [0.1, 0.25],
    [0.5, 0.75],
    [0.9, 0.95],
  ];
  expect(await seen(...points)).toEqual([black, red, green, green]);
  const { size, colors, text } = await saved(...points);
  expect(colors).toEqual([black, red, green, green]);
  expect(Math.abs(size[0]! - 600)).toBeLessThan(4);
  expect(size[1]).toBe(1600);
  expect(text).not.toContain("Exif");
  expect(await page.evaluate(() => handles.files())).toHaveLength(1);
});

it("keeps the same part of the picture when it is turned", async () => {
  await open("photo");
  await drag([0, 0], [0.25, 0.25]);
  await press("Obscure");
  await drag([0.1, 0.2], [0.25, 0.2]);
  const corners: [number, number][] = [
    [0.2, 0.2],
    [0.9, 0.2],
    [0.9, 0.9],
    [0.1, 0.9],
  ];
  for (const turns of [1, 2, 3]) {
    await press("Rotate");
    const points = corners.map((corner) => turnedPoint(corner, turns));
    expect(await seen(...points)).toEqual([black, green, black, blue]);
  }
  await press("Undo");
  const { size, colors } = await saved([0.2, 0.8], [0.2, 0.1]);
  expect(colors).toEqual([red, green]);
  expect(size.map((side) => Math.round(side / 10))).toEqual([90, 120]);
});

it("takes back one stroke after another, also past what it keeps copies of", async () => {
  await open("photo");
  await press("Obscure");
  const heights = Array.from({ length: 27 }, (_, at) => 0.03 + at / 29);
  for (const y of heights) await drag([0.7, y], [0.75, y]);
  await drag([0.2, 0.2], [0.3, 0.2]);
  await page.keyboard.press("Control+z");
  const points = [1, 5, 12].map((at): [number, number] => [0.72, heights[at]!]);
  points.push([0.25, 0.2]);
  expect(await seen(...points)).toEqual([black, black, black, red]);
  for (const _ of heights.slice(3)) await press("Undo");
  expect(await seen(...points)).toEqual([black, green, green, red]);
  expect((await saved(...points)).colors).toEqual([black, green, green, red]);
});

it("writes where it was tapped, upright, and keeps everything when the page is drawn anew", async () => {
  await open("photo");
  await press("Rotate");
  await press("Text");
  await drag([0.1, 0.2], [0.1, 0.2]);
  await page.keyboard.type("███ ███");
  await press("Add");
  await page.setViewportSize({ width: 500, height: 800 });
  await page.evaluate(() => handles.drawAnew());
  await page.locator("[data-crop]").waitFor();
  // Upright it is wide and low.
  const points: [number, number][] = [
    [0.12, 0.21],
    [0.2, 0.21],
    [0.12, 0.3],
  ];
  expect(await seen(...points)).toEqual([white, white, blue]);
  const { colors } = await saved(...points);
  await page.setViewportSize({ width: 900, height: 700 });
  expect(colors).toEqual([white, white, blue]);
});

it("crops with the keyboard alone, and writes", async () => {
  await open("photo");
  await page.getByRole("application").focus();
  await page.keyboard.press("Shift+ArrowLeft");
  await page.keyboard.press("ArrowRight");
  await page.keyboard.press("ArrowRight");
  await press("Text");
  await page.getByRole("application").focus();
  await page.keyboard.press("Enter");
  await page.keyboard.type("Hello");
  await page.keyboard.press("Tab");
  await page.keyboard.press("Tab");
  await page.keyboard.press("Enter");
  await expect.poll(() => page.getByRole("button", { name: "Undo" }).isEnabled()).toBe(true);
  const { size } = await saved();
  expect(size[0]).toBeLessThan(1600);
  expect(size[0]).toBeGreaterThan(1500);
  expect(size[1]).toBe(1200);
});

it.each([
  ["photo", [1200, 1200], [red, green]],
  ["clear", [100, 100], [red, green]],
  ["heic", [96, 96], [red, green]],
])("makes a square of %s", async (name, size, colors) => {
  await open(name, true);
  expect(await page.getByRole("button", { name: "Rotate" }).count()).toBe(0);
  const copy = await saved([0.2, 0.2], [0.8, 0.2]);
  expect(copy).toMatchObject({ size, colors });
});

it("puts white behind a transparent picture, and opens one like a thread", async () => {
  await open("clear");
  expect((await saved([0.8, 0.8])).colors).toEqual([white]);
  await open("thread");
  await press("Rotate");
  await press("Done");
  await page.waitForFunction(() => handles.results.length > 1);
  const { size } = await page.evaluate(() => handles.look(handles.results[1]!, []));
  expect(size).toEqual([20, 6000]);
});

it("turns a picture that is still loading", async () => {
  const arrival = new Deferred<void>();
  await page.route("**/file/photo", (route) => arrival.promise.then(() => route.fallback()), { times: 1 });
  const opening = open("photo");
  await press("Rotate");
  arrival.resolve();
  await opening;
  const { size, colors } = await saved([0.2, 0.2], [0.8, 0.2], [0.8, 0.8]);
  expect({ size, colors }).toEqual({ size: [1200, 1600], colors: [blue, red, green] });
});

it("says that a picture can't be read, and tries again", async () => {
  await page.evaluate(() => handles.open("/broken"));
  await page.getByText("Couldn’t load this").waitFor();
  const broken = pictures.get("broken")!;
  pictures.set("broken", pictures.get("photo")!);
  await press("Try again");
  await page.locator("[data-crop]").waitFor();
  pictures.set("broken", broken);
});

it("says that a copy can't be saved, and keeps the page for another try", async () => {
  await open("clear");
  await page.evaluate(() => handles.fillDisk());
  await press("Done");
  await page.getByText("The disk is full").waitFor();
  expect((await saved()).size).toEqual([200, 100]);
});

it("saves once for two clicks, and leaves nothing behind when it is closed meanwhile", async () => {
  await open("photo");
  await page.getByRole("button", { name: "Done" }).dblclick();
  await page.waitForFunction(() => handles.results.length > 0);
  expect(await page.evaluate(() => handles.files())).toHaveLength(1);
  await open("photo");
  await press("Done");
  await page.keyboard.press("Escape");
  await page.waitForFunction(() => handles.results.length > 1);
  await page.waitForTimeout(500);
  expect(await page.evaluate(() => [handles.results[1] ?? null, handles.files().length])).toEqual([null, 1]);
});
