import type { Page } from "playwright-core";
import { afterEach, beforeAll, expect, it } from "vitest";
import type { Handles } from "../chat/screenPage.tsx";
import { openProgram } from "../chats/openProgram.ts";
import { openTestPage } from "../support/openTestPage.ts";
import { turnWheel } from "../support/turnWheel.ts";

declare const handles: Handles;

let page: Page;

const button = (name: string) => page.getByRole("button", { name, exact: true });
const field = () => page.getByRole("textbox");
const sent = (kind: string) =>
  page.evaluate(
    (type) =>
      handles.library.sent.filter(
        ({ input_message_content: content }) =>
          (content as { "@type"?: string } | undefined)?.["@type"] === type,
      ).length,
    kind,
  );

/** The first message that begins in the view, and what lies below the view. */
const position = () =>
  page.evaluate(() => {
    const scroller = handles.scroller()!;
    const origin = scroller.getBoundingClientRect().top;
    const rows = [...scroller.querySelectorAll("[data-bubble-row]")];
    const first = rows.find((row) => row.getBoundingClientRect().top >= origin)!;
    return {
      text: first.textContent,
      top: Math.round(first.getBoundingClientRect().top),
      below: Math.round(scroller.scrollHeight - scroller.clientHeight - scroller.scrollTop),
    };
  });

beforeAll(async () => {
  page = await openTestPage("test/chat/screen.html", { viewport: { width: 390, height: 800 } });
});
afterEach(() => page.evaluate(() => handles.close()));

async function open(title: string): Promise<void> {
  await page.evaluate((name) => handles.open(name), title);
  await page.locator("[data-bubble-row]").nth(5).waitFor();
  await page.evaluate(() => handles.stood());
}

it("a panel leaves the reader where they are, and the newest message in view", async () => {
  await open("Oscar Nyström");
  expect((await position()).below).toBe(0);
  await button("Emoji").click();
  await page.evaluate(() => handles.stood());
  expect((await position()).below).toBe(0);
  await page.keyboard.press("Escape");

  await page.mouse.move(200, 300);
  await turnWheel(page, -900);
  await page.evaluate(() => handles.stood());
  const { text, top } = await position();
  await button("Sticker").last().click();
  await page.evaluate(() => handles.stood());
  expect(await position()).toMatchObject({ text, top });
});

it("a panel hides nothing of the newest message in a chat that opened at its unread ones", async () => {
  await open("Lindqvists");
  expect((await position()).below).toBe(0);
  await button("Emoji").click();
  await page.evaluate(() => handles.stood());
  expect((await position()).below).toBe(0);
});

it("emoji go where the caret was; Escape closes the panel before the chat", async () => {
  await open("Oscar Nyström");
  await field().click();
  await page.keyboard.type("ab");
  await page.keyboard.press("ArrowLeft");
  await button("Emoji").click();
  await button("😃").click();
  await button("😃").focus();
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("ArrowLeft");
  await page.keyboard.press("Enter");
  expect(await field().innerText()).toBe("a😃🙂b");
  await page.keyboard.press("Escape");
  expect(await button("😃").count()).toBe(0);
  await page.keyboard.type("c");
  expect(await field().innerText()).toBe("a😃🙂cb");
  await page.keyboard.press("Control+A");
  await page.keyboard.press("Delete");

  await button("Emoji").click();
  await button("😃").click();
  await button("😃").click();
  await page.keyboard.press("Backspace");
  await page.keyboard.type(" !");
  expect(await field().innerText()).toBe("😃 !");
  await field().click();
  expect(await button("😃").count()).toBe(0);
});

it("two quick taps send one sticker, which is the first one next time", async () => {
  await open("Oscar Nyström");
  await button("Sticker").last().click();
  await button("🔥").dblclick();
  await expect.poll(() => sent("inputMessageSticker")).toBe(1);
  await expect.poll(() => button("🔥").count()).toBe(0);
  await button("Sticker").last().click();
  await button("🔥").waitFor();
  const first = page.locator("[data-cell]").first();
  await expect.poll(() => first.getAttribute("aria-label")).toBe("🔥");
  expect(await sent("inputMessageSticker")).toBe(1);
});

it("each set of stickers is shown by a picture, though TDLib tells it only with the stickers", async () => {
  await open("Oscar Nyström");
  await button("Sticker").last().click();
  const sets = page.locator("[data-keeps-swipe]").last();
  await expect.poll(() => sets.getByRole("button").count()).toBeGreaterThan(2);
  await expect.poll(() => sets.innerText()).not.toMatch(/\p{L}/u);
});

it("the header's arrow leaves the chat, whatever is open below", async () => {
  const program = await openProgram();
  await program.getByRole("option").filter({ hasText: "Canal Street 14" }).click();
  await program.getByRole("button", { name: "Emoji", exact: true }).click();
  await program.getByRole("button", { name: "😃", exact: true }).waitFor();
  await program.getByRole("button", { name: "Back", exact: true }).click();
  await program.getByRole("option").filter({ hasText: "Canal Street 14" }).waitFor();
});
