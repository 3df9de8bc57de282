import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { restingBox } from "../support/restingBox.ts";

declare const program: Program;

let page: Page;

beforeEach(async () => {
  page = await openProgram();
  await page.locator("nav button", { hasText: "Moments" }).click();
});

afterEach(() => page.context().close());

const openFeed = () => page.getByRole("button", { name: "Friends' Moments" }).click();
const comment = () => page.getByText("I walked over it this morning.");

const connect = (network: "networkTypeNone" | "networkTypeWiFi") =>
  page.evaluate(
    (name) => program.models!.client.query({ "@type": "setNetworkType", type: { "@type": name } }),
    network,
  );

it("a story waits for whoever is at another window", async () => {
  await page.getByRole("button", { name: "Stories" }).first().click();
  const story = page.getByRole("region", { name: "Stories" });
  const first = story.getByText("Low tide");
  await first.waitFor();
  const turn = (isHere: boolean) =>
    page.evaluate((hasFocus) => {
      document.hasFocus = () => hasFocus;
    }, isHere);
  await turn(false);
  await page.waitForTimeout(6000);
  expect(await first.isVisible()).toBe(true);
  await turn(true);
  await first.waitFor({ state: "detached" });
});

it("a story stays while a hand is on its way to its field, and the next one isn't skipped before it was seen", async () => {
  await page.getByRole("button", { name: "Stories" }).first().click();
  const story = page.getByRole("region", { name: "Stories" });
  const first = story.getByText("Low tide");
  await first.waitFor();
  const { x, y } = await restingBox(story.getByRole("textbox"));
  for (let step = 0; step < 20; step++) {
    await page.mouse.move(x + 40 + step, y - 100 + 5 * step);
    await page.waitForTimeout(300);
  }
  expect(await first.isVisible()).toBe(true);
  await first.waitFor({ state: "detached" });
  // What came by itself isn't skipped unseen.
  const poster = await story.getByRole("heading").innerText();
  const skip = () => page.mouse.click(x + 300, y - 300);
  await skip();
  await page.waitForTimeout(700);
  expect(await story.getByRole("heading").innerText()).toBe(poster);
  await skip();
  await expect.poll(() => story.getByRole("heading").innerText()).not.toBe(poster);
});

it("says without a connection what the comments wait for, and shows them once it is back", async () => {
  await openFeed();
  await comment().waitFor();
  await connect("networkTypeNone");
  await page.getByRole("button", { name: "2 comments" }).first().click();
  await page.getByText("Waiting for the connection…").waitFor();
  await connect("networkTypeWiFi");
  await page.getByText("2 comments", { exact: true }).waitFor();
  expect(await page.getByText("Waiting for the connection…").count()).toBe(0);
});

it("asks for comments when the window is seen again, and has kept their room", async () => {
  const see = (visibility: "hidden" | "visible") =>
    page.evaluate((state) => {
      Object.defineProperty(document, "visibilityState", { configurable: true, value: state });
      Object.defineProperty(document, "hidden", { configurable: true, value: state === "hidden" });
      document.dispatchEvent(new Event("visibilitychange"));
    }, visibility);
  await see("hidden");
  await openFeed();
  await page.getByRole("button", { name: "2 comments" }).first().waitFor();
  // Longer than a reader has to stay.
  await page.waitForTimeout(1500);
  expect(await comment().count()).toBe(0);
  const heights = () =>
    page.getByRole("article").evaluateAll((posts) => posts.map((post) => post.clientHeight));
  const before = await heights();
  await see("visible");
  await comment().waitFor();
  expect(await heights()).toEqual(before);
});
