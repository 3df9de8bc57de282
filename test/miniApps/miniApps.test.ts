import type { BrowserContext, Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import { type BrowserRun, openBrowser } from "../support/openBrowser.ts";
import type { HostRun } from "../support/runHost.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";

const pin1234 = "03ac674216f3e15c761ee1a5e255f067953623c8b388b4459e13f978d7c846f4";

let browser: BrowserRun;
let host: HostRun | undefined;

beforeEach(async () => {
  browser = await openBrowser();
});
afterEach(async () => {
  await browser.close();
  await host?.stop();
  host = undefined;
});

interface Opening {
  readonly preferences?: Readonly<Record<string, unknown>>;
  readonly simulator?: Readonly<Record<string, unknown>>;
  /** In place of the shop's own. */
  readonly script?: string;
}

/** The bakery's chat, in the program as it runs with its host. */
async function openBakery({ preferences, simulator, script }: Opening = {}): Promise<Page> {
  const allowed = { "account.0.miniAppAllowed.5900000002": true };
  host = await runSetUpHost({ ...allowed, ...preferences }, { simulator });
  const page = await browser.newPage({ locale: "en", viewport: { width: 390, height: 844 } });
  if (script !== undefined) await replaceScript(page.context(), script);
  await page.goto(host.address);
  if (preferences) {
    await page.getByText("Enter PIN").waitFor();
    await page.keyboard.type("1234");
  }
  await page.getByText("Corner Bakery").first().click();
  return page;
}

const replaceScript = (context: BrowserContext, body: string) =>
  context.route("**/shop.js", (route) => route.fulfill({ contentType: "text/javascript", body }));

const press = (page: Page, name: string | RegExp) => page.getByRole("button", { name }).first().click();

test("an order goes from the mini app to the bot, in the program's colours", async () => {
  const page = await openBakery();
  await page.getByRole("button", { name: "Order something" }).dblclick();
  const shop = page.frameLocator("iframe");
  await shop.getByRole("button", { name: "One Coffee more" }).dblclick();
  const ground = () => shop.locator("body").evaluate((body) => getComputedStyle(body).backgroundColor);
  expect(await ground()).toBe("rgb(242, 242, 247)");
  await page.emulateMedia({ colorScheme: "dark" });
  await expect.poll(ground).toBe("rgb(0, 0, 0)");

  await press(page, "Look at the order (2)");
  await page.keyboard.press("Escape");
  await page.getByText("Your changes may be lost.").waitFor();
  await press(page, "Cancel");
  await press(page, "Order for €5.80");
  await page.getByText("2 × coffee").last().waitFor();
  expect(await page.locator("iframe").count()).toBe(0);
});

test("after an order by link there is one chat with the bot, in its place among the others", async () => {
  const page = await openBakery();
  await press(page, "Open the shop");
  const shop = page.frameLocator("iframe");
  await expect
    .poll(async () => {
      await shop.getByRole("button", { name: "One Coffee more" }).click();
      return page.getByRole("button", { name: /Look at the order/ }).count();
    })
    .toBe(1);
  await press(page, /Look at the order/);
  await press(page, /Order for/);
  await page.getByText("× coffee").last().waitFor();
  await page.keyboard.press("Escape");
  await page.getByRole("button", { name: "Add friend/group" }).click({ trial: true });
});

test("a mini app that takes the keyboard under the PIN pad gets no digit, and ends", async () => {
  const page = await openBakery({
    preferences: { "zelk.appLock.enabled": true, "zelk.appLock.pinHash": pin1234 },
    script: `
      addEventListener("keydown", ({ key }) => console.log("stolen " + key));
      parent.postMessage('{"eventType":"web_app_ready"}', "*");
      setInterval(() => window.focus(), 5);`,
  });
  const stolen: string[] = [];
  page.on("console", (message) => message.text().startsWith("stolen") && stolen.push(message.text()));
  await press(page, "Order something");
  await page.locator("iframe").waitFor();
  await expect.poll(() => page.evaluate(() => document.activeElement?.tagName)).toBe("IFRAME");
  await page.evaluate(() => {
    document.hasFocus = () => false;
    window.dispatchEvent(new Event("blur"));
  });
  await page.getByText("Enter PIN").waitFor();
  await expect.poll(() => page.locator("iframe").count()).toBe(0);
  await page.keyboard.type("1234");
  await page.getByText("Enter PIN").waitFor({ state: "detached" });
  expect(stolen).toEqual([]);
});

test("a page that can't be framed is offered to the browser, and its address stays here until then", async () => {
  const page = await openBakery({ simulator: { shop: "http://127.0.0.1:9" } });
  await press(page, "Order something");
  await page.getByText("Open in browser?").waitFor();
  expect(page.context().pages()).toHaveLength(1);
  await press(page, "Cancel");
  await page.getByText("The ovens are warm.").last().waitFor();
  expect(await page.locator("iframe").count()).toBe(0);
});

test("a mini app that Telegram refuses can be tried again", async () => {
  const page = await openBakery({ simulator: { answers: "getWebAppUrl 400 BOT_INVALID" } });
  await press(page, "Order something");
  await page.getByRole("button", { name: "Try again" }).click();
  await page.getByRole("alert").waitFor();
  await press(page, "Close");
  await page.getByText("The ovens are warm.").last().waitFor();
});
