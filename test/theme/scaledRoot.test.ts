import { readFile } from "node:fs/promises";
import { fileURLToPath } from "node:url";
import type { Page } from "playwright-core";
import { beforeAll, beforeEach, expect, it } from "vitest";
import { openPage } from "../support/openPage.ts";
import { pageAddress } from "../support/pageAddress.ts";
import type { Handles } from "./scaledRootPage.tsx";

declare const handles: Handles;

let page: Page;

beforeAll(async () => {
  page = await openPage({ viewport: { width: 1200, height: 800 } });
});

beforeEach(async () => {
  await page.goto(pageAddress("test/theme/scaledRoot.html"));
  await page.getByText("wide").waitFor();
});

function styleOfButton(property: string): Promise<string> {
  return page
    .getByRole("button")
    .evaluate((button, name) => getComputedStyle(button).getPropertyValue(name), property);
}

it("lays views out in fewer pixels when the interface is larger", async () => {
  await page.evaluate(() => {
    handles.theme.interfaceScale = 1.25;
  });
  await page.getByText("narrow").waitFor();
  // The interface scale leaves the text at its size.
  expect(await styleOfButton("font-size")).toBe("12px");
  expect(await page.getByRole("button").boundingBox()).toMatchObject({ x: 125, y: 62.5 });
  await page.mouse.move(135, 67.5);
  await page.mouse.down();
  const tap = await page.evaluate(() => handles.tap);
  expect(tap.x).toBeCloseTo(8, 0);
  expect(tap.y).toBeCloseTo(4, 0);
});

it("changes the look without drawing a view again", async () => {
  const draws = await page.evaluate(() => handles.draws);
  await page.evaluate(() => {
    handles.theme.mode = "dark";
    handles.theme.brandColor = 0xffffcc00;
    handles.theme.fontScale = 1.4;
    handles.theme.reduceTransparency = true;
  });
  await expect.poll(() => styleOfButton("--color-label")).toBe("#ffffff");
  expect(await styleOfButton("--brand")).toBe("#ffcc00");
  expect(await styleOfButton("font-size")).toBe("21px");
  expect(await styleOfButton("backdrop-filter")).toBe("none");
  expect(await page.evaluate(() => handles.draws)).toBe(draws);
});

it("draws with a font that came as bytes, whatever it is called", async () => {
  const file = import.meta.resolve("@fontsource-variable/roboto/files/roboto-latin-wght-normal.woff2");
  const bytes = [...(await readFile(fileURLToPath(file)))];
  const widths = await page.getByRole("button").evaluate(async (button, font) => {
    const widthIn = (family: string) => {
      button.style.fontFamily = `${family}, monospace`;
      return button.getBoundingClientRect().width;
    };
    await handles.registerFont("42dot Sans", new Uint8Array(font));
    return [widthIn('"42dot Sans"'), widthIn('"not there"')];
  }, bytes);
  expect(widths[0]).toBeLessThan(widths[1]!);
});
