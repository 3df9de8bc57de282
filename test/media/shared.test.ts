import type { Page } from "playwright-core";
import { beforeAll, beforeEach, expect, it } from "vitest";
import type { Handles } from "../chat/screenPage.tsx";
import { openPage } from "../support/openPage.ts";
import { pageAddress } from "../support/pageAddress.ts";

declare const handles: Handles;

let page: Page;

beforeAll(async () => {
  page = await openPage({ viewport: { width: 400, height: 800 } });
});
beforeEach(async () => {
  await page.setViewportSize({ width: 400, height: 800 });
  await page.goto(pageAddress("test/chat/screen.html?photos=1000"));
  await page.waitForFunction(() => "handles" in window);
});

const open = (tab: number, title?: string) =>
  page.evaluate(([tab, chat]) => handles.openMedia(tab, chat), [tab, title] as const);
const tiles = () => page.getByRole("button", { name: /^(Image|Play),/ });

it("loads on while one scrolls, and draws only what is in view", async () => {
  await open(0, "Photo diary");
  await tiles().first().waitFor();
  const list = page.getByRole("list");
  await expect
    .poll(async () => {
      await list.evaluate((element) => element.parentElement!.scrollBy(0, 1e6));
      return list.evaluate((element) => Number(element.lastElementChild?.getAttribute("aria-posinset")));
    })
    .toBe(250);
  expect(await tiles().count()).toBeLessThan(80);
});

it("goes on with the same pictures when the window gets another width", async () => {
  await open(0, "Photo diary");
  await tiles().first().waitFor();
  const list = page.getByRole("list");
  await list.evaluate((element) => element.parentElement!.scrollTo(0, 1000));
  const first = () =>
    list.evaluate((element) => {
      const { top } = element.parentElement!.getBoundingClientRect();
      const seen = [...element.querySelectorAll("[aria-label^=Image]")].find(
        (tile) => tile.getBoundingClientRect().bottom > top + 5,
      );
      return seen!.getAttribute("aria-label");
    });
  // The list draws what was scrolled to a little later.
  await expect.poll(first).toBeTruthy();
  const before = await first();
  await page.setViewportSize({ width: 900, height: 500 });
  await expect.poll(() => tiles().count()).toBeGreaterThan(20);
  // A row holds more now, so the picture is in the first one.
  const dayOf = (label: string | null) => Number(label?.match(/\d+$/)?.[0]);
  await expect.poll(async () => Math.abs(dayOf(await first()) - dayOf(before))).toBeLessThanOrEqual(1);
});

it("crops a picture of any shape to its tile", async () => {
  await open(0, "Photo diary");
  await tiles().first().locator("img").waitFor();
  const heights = await tiles().evaluateAll(async ([first, second]) => {
    const tower = Object.assign(document.createElement("canvas"), { width: 10, height: 900 });
    const picture = first!.querySelector("img")!;
    picture.src = tower.toDataURL();
    await picture.decode();
    return [first!.clientHeight, second!.clientHeight, first!.closest("li")!.clientHeight];
  });
  expect(Math.max(...heights)).toBeLessThan(100);
});

it("opens photos among photos, and leads to the message", async () => {
  await open(0, "Scrapbook");
  await tiles().nth(8).waitFor();
  // Films stand among the photos here, but not in the viewer.
  await page
    .getByRole("button", { name: /^Image,/ })
    .nth(1)
    .click();
  await page.getByText("2 / 7", { exact: true }).waitFor();
  await page.getByRole("button", { name: "Close" }).last().click();
  await page.locator("[data-modal]").waitFor({ state: "detached" });
  await page.getByRole("button", { name: "More" }).last().click();
  await page.getByText("Open original message").click();
  await page.getByText("One photo with a caption").waitFor();
});

it("loads on while one goes from photo to photo, and says that there are more", async () => {
  await open(0, "Photo diary");
  await tiles().first().click();
  const counter = page.getByRole("slider", { name: "Image" });
  const says = (place: RegExp) => expect.poll(() => counter.innerText()).toMatch(place);
  // The tiles have asked for two pages.
  await says(/^1 \/ 160\+$/);
  for (let turn = 0; turn < 150; turn++) await page.keyboard.press("ArrowRight");
  await says(/^151 \/ 240\+$/);
  for (let turn = 0; turn < 20; turn++) await page.keyboard.press("ArrowRight");
  await says(/^171 \/ /);
});

it("keeps spoilers covered until they are tapped, also while pages are turned", async () => {
  await open(0, "Scrapbook");
  const covered = page.getByRole("button", { name: /^Spoiler,/ });
  await covered.click();
  await covered.waitFor({ state: "detached" });
  expect(await page.locator("[data-modal]").count()).toBe(0);
  await tiles().first().click();
  await page.getByText("1 / 7", { exact: true }).waitFor();
});

it("doesn't go through a whole chat for files that hardly exist, unless it is told to", async () => {
  await page.goto(pageAddress("test/chat/screen.html?history=100000"));
  await page.waitForFunction(() => "handles" in window);
  await open(1, "Canal Street 14");
  await page.getByRole("button", { name: "Downloaded", exact: true }).click();
  const more = page.getByRole("button", { name: "More" });
  const pages = () =>
    page.evaluate(
      () => handles.library.sent.filter((request) => request["@type"] === "searchChatMessages").length,
    );
  await more.waitFor();
  const asked = await pages();
  expect(asked).toBeLessThan(10);
  await more.click();
  await expect.poll(pages).toBeGreaterThan(asked);
});

it("shows nothing to somebody with the decoy PIN, and asks for nothing", async () => {
  await page.evaluate(() => handles.lock("1234", "9999"));
  const sent = await page.evaluate(() => handles.library.sent.length);
  await open(0);
  await page.getByText("No content yet").waitFor();
  expect(await page.evaluate((before) => handles.library.sent.slice(before), sent)).toEqual([]);
});
