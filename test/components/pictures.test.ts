import type { Page } from "playwright-core";
import { beforeAll, beforeEach, describe, expect, it } from "vitest";
import { openPage } from "../support/openPage.ts";
import { Pointer } from "../support/Pointer.ts";
import { pageAddress } from "../support/pageAddress.ts";
import type { Handles } from "./picturesPage.tsx";

declare const handles: Handles;

let page: Page;

beforeAll(async () => {
  page = await openPage({ viewport: { width: 200, height: 200 }, hasTouch: true });
});

beforeEach(async () => {
  await page.goto(pageAddress("test/components/pictures.html"));
  await page.waitForFunction(() => "handles" in window);
});

/** The colour of the picture that is shown, or the text in its place. */
function shown(): Promise<string> {
  return page.evaluate(async () => {
    const picture = document.querySelector("img");
    if (!picture) return document.getElementById("root")?.textContent ?? "";
    await picture.decode().catch(() => {});
    const context = document.createElement("canvas").getContext("2d")!;
    context.drawImage(picture, 0, 0);
    return [...context.getImageData(1, 1, 1, 1).data.slice(0, 3)].join(" ");
  });
}

const red = "255 0 0";
const green = "0 255 0";

describe("an avatar", () => {
  it("shows the initial until its photo is here, and again when that is no picture", async () => {
    await page.evaluate(() => handles.showAvatar({ id: 1 }, "  émile "));
    expect(await shown()).toBe("É");
    await page.evaluate(() => handles.files.arrive(1, "#f00"));
    await expect.poll(shown).toBe(red);
    await page.evaluate(() => handles.showAvatar({ id: 2 }, ""));
    expect(await shown()).toBe("?");
    await page.evaluate(() => handles.files.arrive(2, null));
    await page.waitForTimeout(50);
    expect(await shown()).toBe("?");
  });

  it("drops the answer for a photo or an account that it doesn't show any more", async () => {
    await page.evaluate(() => {
      handles.showAvatar({ id: 1 });
      handles.showAvatar({ id: 2 });
      handles.files.arrive(1, "#f00");
    });
    await page.waitForTimeout(50);
    expect(await shown()).toBe("A");
    await page.evaluate(() => {
      handles.switchAccount();
      handles.showAvatar({ id: 2 });
      handles.files.arrive(2, "#f00");
    });
    await page.waitForTimeout(50);
    expect(await shown()).toBe("A");
    await page.evaluate(() => handles.others.arrive(2, "#0f0"));
    await expect.poll(shown).toBe(green);
  });
});

describe("an image", () => {
  it("goes from the tiny picture to the preview to the file, and never back", async () => {
    await page.evaluate(() => {
      const miniThumb = handles.square("#00f").split(",")[1]!;
      handles.showImage({ id: 1, miniThumb, thumbnail: { id: 2 } });
    });
    expect(await shown()).toBe("0 0 255");
    await page.evaluate(() => handles.files.arrive(2, "#f00"));
    await expect.poll(shown).toBe(red);
    await page.evaluate(() => handles.files.arrive(1, "#0f0"));
    await expect.poll(shown).toBe(green);
  });

  it("asks for each file once, and for none without an id", async () => {
    const asked = await page.evaluate(() => {
      handles.showImage({ id: 0 });
      handles.showImage({ id: 5, thumbnail: { id: 5 } });
      handles.showImage({ id: 5, thumbnail: { id: 5 } });
      return handles.files.asked;
    });
    expect(asked).toEqual([5]);
  });

  it("asks again for a file that didn't come", async () => {
    await page.evaluate(() => {
      handles.showImage({ id: 1 });
      handles.files.fail(1);
    });
    await expect.poll(() => page.evaluate(() => handles.files.asked)).toEqual([1, 1]);
    await page.evaluate(() => handles.files.arrive(1, "#f00"));
    await expect.poll(shown).toBe(red);
  });

  it("is loaded anew when its file isn't where it was", async () => {
    await page.evaluate(() => {
      handles.files.cached.set(1, "/deleted.png");
      handles.showImage({ id: 1 });
    });
    await expect.poll(() => page.evaluate(() => handles.files.asked)).toEqual([1]);
    await page.evaluate(() => {
      handles.files.cached.set(1, handles.square("#f00"));
      handles.files.arrive(1, "#f00");
    });
    await expect.poll(shown).toBe(red);
  });

  it("is shown though there are more large ones than are kept at hand", async () => {
    await page.evaluate(() => handles.showLargeImages(12));
    await expect.poll(() => page.locator("img").count()).toBe(12);
  });

  it("shows the download's progress, and its end even right after another step", async () => {
    const ring = page.getByRole("progressbar");
    await page.evaluate(() => {
      handles.showImage({ id: 1 }, true);
      handles.download(1, 0);
    });
    await ring.waitFor();
    expect(await shown()).toBe("");
    await page.waitForTimeout(130);
    await page.evaluate(() => handles.download(1, 42));
    await page.getByText("42%").waitFor();
    await page.evaluate(() => {
      handles.download(1, 43);
      handles.download(1, 0, false);
    });
    await ring.waitFor({ state: "detached" });
  });
});

describe.each(["mouse", "finger"] as const)("a press by %s", (kind) => {
  /** Something happens between the press and its end. */
  async function pressDuring(happening: () => Promise<void>): Promise<number[]> {
    const pointer = await Pointer.press(page, kind, { x: 40, y: 40 });
    await happening();
    await pointer.release();
    await page.waitForTimeout(100);
    return page.evaluate(() => handles.taps);
  }

  it.each(["showTile", "showRow"] as const)(
    "counts once when the picture comes under it (%s)",
    async (show) => {
      await page.evaluate((name) => handles[name](1), show);
      const taps = await pressDuring(async () => {
        await page.evaluate(() => handles.files.arrive(1, "#0f0"));
        await expect.poll(shown).toBe(green);
      });
      expect(taps).toEqual([1]);
      expect(await pressDuring(async () => {})).toEqual([1, 1]);
    },
  );

  it.each(["showTile", "showRow"] as const)(
    "isn't for what took the place of its target (%s)",
    async (show) => {
      await page.evaluate((name) => handles[name](1), show);
      expect(await pressDuring(() => page.evaluate((name) => handles[name](2), show))).toEqual([]);
    },
  );
});
