import type { Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import type { Handles } from "../chat/screenPage.tsx";
import { openTestPage } from "../support/openTestPage.ts";

declare const handles: Handles;

let page: Page;

beforeAll(async () => {
  page = await openTestPage("test/chat/screen.html?photos=2&chat=Photo diary", {
    viewport: { width: 400, height: 800 },
  });
});

const sizes = () => page.evaluate(() => handles.photoSizes("Photo diary"));

it("loads photos in full only for who opens them, unless the user lets them come so by themselves", async () => {
  await expect.poll(sizes).toEqual(["mx", "mx"]);
  await page.getByRole("button", { name: "Image" }).first().click();
  await expect.poll(sizes).toContain("mxy");
  await page.keyboard.press("Escape");
  await page.evaluate(() => handles.letPhotosComeInFull());
  await expect.poll(sizes).toEqual(["mxy", "mxy"]);
});
