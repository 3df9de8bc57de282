import type { Page } from "playwright-core";
import { afterAll, expect, it } from "vitest";
import type { Handles as Stickers } from "../chat/stickersPage.tsx";
import type { Program } from "../chats/programPage.tsx";
import type { Handles as Editor } from "../imageEditor/editorPage.tsx";
import { OwnBrowser } from "../support/OwnBrowser.ts";
import { pageAddress } from "../support/pageAddress.ts";

declare const handles: Stickers & Editor;
declare const program: Program;
/** Canvases that were emptied. */
declare let wiped: number;

/** Its graphics crash, which others wouldn't bear. */
const browser = new OwnBrowser();
afterAll(() => browser.dispose());

/** Whatever the program paints by itself, and not as a file that the browser can look at again. */
const painted: Readonly<Record<string, { readonly file: string; show(page: Page): Promise<unknown> }>> = {
  wallpapers: {
    file: "test/chats/program.html",
    show: async (page) => {
      await page.evaluate(() => program.start());
      await page.getByRole("option", { name: "Ana Ferreira" }).click();
      await page.locator("[data-bubble-row]").last().waitFor();
    },
  },
  "a sticker that stands still": {
    file: "test/chat/stickers.html",
    show: async (page) => {
      await page.evaluate(() => handles.show([{ sticker: 1, side: 120, frameRate: 0 }]));
      await page.waitForFunction(() => handles.events.length > 0);
    },
  },
  "an opened photo": {
    file: "test/media/images.html",
    show: async (page) => {
      await page.getByAltText("Sample 2").click();
      await page.locator("[data-image-page=current]").getByRole("img", { name: "Image" }).waitFor();
    },
  },
  "a photo with what was drawn and written on it": {
    file: "test/imageEditor/editor.html",
    show: async (page) => {
      const body = await page.screenshot();
      await page.route("**/file/*", (route) => route.fulfill({ body }));
      await page.evaluate(() => handles.open("/photo"));
      const picture = page.locator("[data-crop]");
      const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
      await press("Brush");
      // More than the editor draws anew for each that is taken back.
      for (let x = 100; x < 220; x += 20) await picture.click({ position: { x, y: 100 } });
      await press("Text");
      await picture.click({ position: { x: 100, y: 150 } });
      await page.keyboard.type("Bread");
      await press("Add");
    },
  },
};

/** The canvases of a page, and whether something is on them. */
const picturesOn = (page: Page) =>
  page.evaluate(() =>
    [...document.querySelectorAll("canvas")]
      .filter((canvas) => canvas.width > 1)
      .map((canvas) => {
        const blank = Object.assign(document.createElement("canvas"), {
          width: canvas.width,
          height: canvas.height,
        });
        const picture = canvas.toDataURL();
        return picture === blank.toDataURL() ? "nothing" : picture;
      }),
  );

it("all that was painted is there again after the graphics crashed, as when the machine wakes up", async () => {
  const first = await browser.open();
  const pages = await Promise.all(
    Object.entries(painted).map(async ([name, { file, show }]) => {
      const page = await first.context().newPage();
      await page.goto(pageAddress(file));
      await page.waitForFunction(() => "handles" in window || "program" in window);
      await show(page);
      await page.waitForFunction(() => document.getAnimations().length === 0);
      const isPainted = async () => {
        const pictures = await picturesOn(page);
        return pictures.length > 0 && !pictures.includes("nothing");
      };
      await expect.poll(isPainted, { message: name }).toBe(true);
      await page.evaluate(() => {
        Object.assign(window, { wiped: 0 });
        window.addEventListener("contextlost", () => (wiped += 1), { capture: true });
      });
      return { name, page, before: await picturesOn(page) };
    }),
  );
  const graphics = await first.context().newCDPSession(first);
  await graphics.send("Browser.crashGpuProcess");
  for (const { name, page, before } of pages) {
    await page.waitForFunction((count) => wiped >= count, before.length);
    const isSame = async () => (await picturesOn(page)).map((picture, index) => picture === before[index]);
    await expect.poll(isSame, { message: name }).toEqual(before.map(() => true));
  }
});
