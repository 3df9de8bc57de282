import type { Page } from "playwright-core";
import { beforeAll, describe, expect, it } from "vitest";
import { appears } from "../support/appears.ts";
import { openPage } from "../support/openPage.ts";
import { Pointer } from "../support/Pointer.ts";
import { pageAddress } from "../support/pageAddress.ts";
import { restingBox } from "../support/restingBox.ts";

let page: Page;

/** Blurred surfaces are slow to draw without a graphics card, and nothing here depends on them. */
async function openGallery(scale = 1): Promise<void> {
  await page?.context().close();
  page = await openPage({ viewport: { width: 500, height: 800 }, hasTouch: true });
  await page.goto(pageAddress(`gallery.html?opaque&scale=${scale}`));
  await page.getByText("Over everything").first().waitFor();
}

const button = (name: string) => page.getByRole("button", { name, exact: true }).first();
const focusedText = () => page.evaluate(() => document.activeElement?.textContent);

describe.each([1, 1.25])("at interface scale %s", (scale) => {
  beforeAll(() => openGallery(scale));

  async function pull(...distances: number[]): Promise<void> {
    const badge = page.locator('[data-sample="pull"]').first().getByText("12");
    await badge.scrollIntoViewIfNeeded();
    const box = await restingBox(badge);
    const start = { x: Math.round(box.x + box.width / 2), y: Math.round(box.y + box.height / 2) };
    await page.mouse.move(start.x, start.y);
    await page.mouse.down();
    for (const distance of distances) await page.mouse.move(start.x, start.y - distance * scale);
    await page.mouse.up();
  }

  it.each([
    ["snaps back before the limit", [44], false],
    ["snaps back after a pull that came back", [70, 20], false],
    ["comes off at the limit", [20, 46], true],
  ])("an unread badge %s", async (_, distances, isOff) => {
    await pull(...distances);
    // Longer than it hides before it would return.
    await page.waitForTimeout(250);
    await expect.poll(() => page.getByText("pull it off").count()).toBe(isOff ? 1 : 2);
  });

  /** Opens the sheet and pulls it down by this share of its height. */
  async function pullSheet(share: number): Promise<void> {
    await button("Sheet").click();
    const box = await restingBox(page.getByRole("dialog"));
    const step = { y: (box.height * share) / 5 };
    const finger = await Pointer.press(page, "finger", { x: box.x + 60, y: box.y + 10 }, step);
    for (let count = 1; count < 5; count++) await finger.move(step);
    // A quick pull closes it however short it is.
    await finger.release(100);
  }

  it("a sheet closes when it is pulled down over half its height", async () => {
    await pullSheet(0.7);
    await expect.poll(() => page.getByRole("dialog").count()).toBe(0);
  });

  it("a sheet goes back up after less", async () => {
    await pullSheet(0.3);
    const box = await restingBox(page.getByRole("dialog"));
    expect(box.y + box.height).toBeCloseTo(800, 0);
    await page.keyboard.press("Escape");
  });
});

describe("over the pages", () => {
  beforeAll(async () => {
    await openGallery();
    await page.clock.install();
  });

  /** From now on time passes only as the test says, however busy the machine is, until the clock resumes. */
  const stopClock = async () => page.clock.pauseAt((await page.evaluate(() => Date.now())) + 60_000);

  it("shows toasts for their time, each on its own, and lets taps through", async () => {
    const shown = () => page.getByRole("status").locator(":scope > *").count();
    await stopClock();
    // Its time begins once the browser has told that it is in sight.
    const showToast = async () => {
      await button("Toast").click();
      await page.waitForTimeout(500);
    };
    await showToast();
    await expect.poll(shown).toBe(1);
    await page.clock.runFor(300);
    await showToast();
    for (const [ms, count] of [
      [1530, 2],
      [20, 1],
      [280, 1],
      [20, 0],
    ] as const) {
      await page.clock.runFor(ms);
      await expect.poll(shown).toBe(count);
    }
    await page.clock.resume();
  });

  it("keeps a toast for whoever is at another window", async () => {
    const turn = (isHere: boolean) =>
      page.evaluate((hasFocus) => {
        document.hasFocus = () => hasFocus;
        window.dispatchEvent(new Event(hasFocus ? "focus" : "blur"));
      }, isHere);
    const toast = page.getByRole("status").getByText("Saved to your photos");
    await button("Toast").click();
    await turn(false);
    await page.waitForTimeout(3000);
    expect(await toast.isVisible()).toBe(true);
    await turn(true);
    await toast.waitFor({ state: "detached" });
  });

  describe("a question", () => {
    it("keeps the keyboard inside and gives it back", async () => {
      await button("Danger").click();
      await expect.poll(focusedText).toBe("Cancel");
      await page.keyboard.press("Tab");
      expect(await focusedText()).toBe("Delete");
      await page.keyboard.press("Tab");
      expect(await focusedText()).toBe("Cancel");
      await page.keyboard.press("Shift+Tab");
      await page.keyboard.press("Enter");
      await appears(page, "Deleted");
      await page.getByRole("alertdialog").waitFor({ state: "detached" });
      expect(await focusedText()).toBe("Danger");
    });

    it.each([
      ["Escape", () => page.keyboard.press("Escape")],
      ["the browser's Back", () => page.goBack()],
      ["a tap outside", () => page.mouse.click(20, 400)],
    ])("is answered with no by %s", async (_, dismiss) => {
      await button("Danger").click();
      await page.getByRole("alertdialog").waitFor();
      await dismiss();
      await appears(page, "Kept");
      await page.getByRole("status").getByText("Kept").waitFor({ state: "detached" });
      await page.getByRole("alertdialog").waitFor({ state: "detached" });
    });
  });

  it.each(["a click", "Enter"])(
    "takes no %s before it can have been seen, unless it was asked for",
    async (way) => {
      const answer = page.getByRole("alertdialog").getByRole("button", { name: "Cancel" });
      const press = async () => {
        // Not through the button, which would wait.
        const { x, y } = (await answer.boundingBox())!;
        if (way === "Enter") await page.keyboard.press("Enter");
        else await page.mouse.click(x + 10, y + 10);
      };
      await stopClock();
      await button("Late danger").click();
      await page.keyboard.press("Shift");
      await page.clock.runFor(800);
      await answer.waitFor();
      await press();
      await page.clock.runFor(700);
      expect(await answer.isVisible()).toBe(true);
      await page.clock.resume();
      await press();
      await answer.waitFor({ state: "detached" });

      await button("Danger").click();
      await answer.waitFor();
      await press();
      await answer.waitFor({ state: "detached" });
    },
  );

  it("keeps the second click of a double click on an answer from what lies behind it", async () => {
    await button("Danger").click();
    const answer = await restingBox(page.getByRole("alertdialog").getByRole("button").first());
    await page.evaluate(() => {
      window.addEventListener("click", ({ detail }) =>
        document.body.setAttribute("data-clicks", `${detail}`),
      );
    });
    await page.mouse.dblclick(answer.x + answer.width / 2, answer.y + answer.height / 2);
    await page.getByRole("alertdialog").waitFor({ state: "detached" });
    expect(await page.locator("body").getAttribute("data-clicks")).toBe("1");
  });

  it("gives the Enter after a word to nobody who took the keyboard in between", async () => {
    const taken = await page
      .getByRole("textbox")
      .first()
      .evaluate((field) => {
        const press = (target: Element, key: string) =>
          target.dispatchEvent(new KeyboardEvent("keydown", { key, bubbles: true, cancelable: true }));
        const type = () => {
          press(field, "o");
          field.dispatchEvent(new InputEvent("input", { bubbles: true }));
        };
        const button = document.querySelector("button")!;
        const results = [];
        type();
        results.push(press(button, "Enter"));
        type();
        results.push(press(field, "Enter"));
        type();
        press(field, "Tab");
        results.push(press(button, "Enter"));
        return results;
      });
    expect(taken).toEqual([false, true, true]);
  });

  it("is no dialog any more while it still fades away", async () => {
    await button("Sheet").click();
    const sheet = page.getByRole("dialog");
    await sheet.waitFor();
    const isHidden = await sheet.evaluate(async (element) => {
      element.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape", bubbles: true }));
      await new Promise(requestAnimationFrame);
      return element.isConnected && element.matches("[aria-hidden=true][inert] *");
    });
    expect(isHidden).toBe(true);
  });

  it.each(["Menu", "Question"])(
    "lets no words be read through the glass of a layer that opens (%s)",
    async (name) => {
      // The last one may still fade away.
      await expect.poll(() => page.locator("[data-modal]").count()).toBe(0);
      await button(name).click();
      const opacities = await page.evaluate(() => {
        for (const animation of document.getAnimations()) {
          animation.pause();
          animation.currentTime = 20;
        }
        const opacities: string[] = [];
        for (let at = document.querySelector("[data-modal] [data-ground=glass]"); at; at = at.parentElement)
          opacities.push(getComputedStyle(at).opacity);
        for (const animation of document.getAnimations()) animation.play();
        return opacities;
      });
      expect(new Set(opacities)).toEqual(new Set(["1"]));
      await page.keyboard.press("Escape");
    },
  );

  it("moves through a menu with the arrow keys", async () => {
    await button("Menu").click();
    await expect.poll(focusedText).toBe("Pin");
    await page.keyboard.press("ArrowUp");
    expect(await focusedText()).toBe("Delete");
    await page.keyboard.press("ArrowDown");
    await page.keyboard.press("Enter");
    await appears(page, "Pinned");
    expect(await focusedText()).toBe("Menu");
  });
});
