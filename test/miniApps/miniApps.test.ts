import type { Locator, Page } from "playwright-core";
import { afterEach, expect, test } from "vitest";
import { type Bakery, type Opening, openBakery } from "./openBakery.ts";

let bakery: Bakery | undefined;

afterEach(async () => {
  await bakery?.close();
  bakery = undefined;
});

async function open(opening?: Opening): Promise<Page> {
  bakery = await openBakery(opening);
  return bakery.page;
}

/** For screen readers. */
const nameOf = (element: Locator) =>
  element.evaluate((one) => document.getElementById(one.getAttribute("aria-labelledby")!)?.textContent);

const press = (page: Page, name: string | RegExp) => page.getByRole("button", { name }).first().click();

test("a double click orders once from the bot, in the program's colours", async () => {
  const page = await open({ simulator: { answers: "sendWebAppData 1s" } });
  await page.getByRole("button", { name: "Order something" }).dblclick();
  const shop = page.frameLocator("iframe");
  await shop.getByRole("button", { name: "One Coffee more" }).dblclick();
  const frame = page.locator("iframe");
  expect(await frame.evaluate((element) => element.outerHTML)).not.toMatch(/tgWebApp|localhost|Order/);
  expect(await nameOf(frame)).toBe("Order something");
  const ground = () => shop.locator("body").evaluate((body) => getComputedStyle(body).backgroundColor);
  expect(await ground()).toBe("rgb(242, 242, 247)");
  await page.emulateMedia({ colorScheme: "dark" });
  await expect.poll(ground).toBe("rgb(0, 0, 0)");

  await page.getByRole("button", { name: "Look at the order (2)" }).dblclick();
  await page.waitForTimeout(300);
  await page.keyboard.press("Escape");
  await page.getByText("Your changes may be lost.").waitFor();
  await press(page, "Cancel");
  await page.getByRole("button", { name: "Order for €5.80" }).dblclick();
  await page.getByText("2 × coffee").last().waitFor();
  await page.waitForTimeout(1500);
  expect(await page.locator("[data-bubble-row]").filter({ hasText: "2 × coffee" }).count()).toBe(1);
  expect(await page.locator("iframe").count()).toBe(0);
});

test("after an order by link there is one chat with the bot, in its place among the others", async () => {
  const page = await open();
  await press(page, "Open the shop");
  const shop = page.frameLocator("iframe");
  await expect
    .poll(async () => {
      await shop.getByRole("button", { name: "One Coffee more" }).click();
      return page.getByRole("button", { name: /Look at the order/ }).count();
    })
    .toBe(1);
  await press(page, /Look at the order/);
  await page.getByRole("button", { name: /Order for/ }).press("Enter");
  await page.getByText("× coffee").last().waitFor();
  await page.keyboard.press("Escape");
  await page.getByRole("button", { name: "Add friend/group" }).click({ trial: true });
});

test("it lives on when its frame is kept somewhere else for a while", async () => {
  const page = await open();
  await press(page, "Order something");
  await page.frameLocator("iframe").getByRole("button", { name: "One Coffee more" }).click();
  await page.locator("iframe").evaluate(async (frame) => {
    const home = frame.parentElement!;
    const elsewhere = document.body.appendChild(document.createElement("div"));
    elsewhere.inert = true;
    elsewhere.moveBefore(frame, null);
    await new Promise((resolve) => setTimeout(resolve, 500));
    home.moveBefore(frame, null);
  });
  await press(page, "Look at the order (1)");
  await press(page, "Order for €2.90");
  await page.getByText("1 × coffee").last().waitFor();
});

test("a page that can't be framed is offered to the browser, and its address stays here until then", async () => {
  const page = await open({ simulator: { shop: "http://127.0.0.1:9" } });
  await press(page, "Order something");
  await page.getByText("Open in browser?").waitFor();
  expect(page.context().pages()).toHaveLength(1);
  await press(page, "Cancel");
  await page.getByText("The ovens are warm.").last().waitFor();
  expect(await page.locator("iframe").count()).toBe(0);
});

test("a mini app that Telegram refuses can be tried again", async () => {
  const page = await open({ simulator: { answers: "getWebAppUrl 400 BOT_INVALID" } });
  await press(page, "Order something");
  await page.getByRole("button", { name: "Try again" }).click();
  await page.getByRole("alert").waitFor();
  await press(page, "Close");
  await page.getByText("The ovens are warm.").last().waitFor();
});
