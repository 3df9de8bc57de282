import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, it } from "vitest";
import type { message } from "../../protocol/generated/td.ts";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { setAnswers } from "../chats/setAnswers.ts";
import { turnWheel } from "../support/turnWheel.ts";

declare const program: Program;
/** Whose answers are open. */
declare const post: message;
declare let told: number;

let page: Page;

beforeEach(async () => {
  page = await openProgram({ simulator: { answers: {} } });
  await page.evaluate(async () => {
    const { client } = program.models!;
    const title = "Slow Kitchen";
    const { chat_ids } = await client.query({ "@type": "searchChats", query: title, limit: 1 });
    const chat_id = chat_ids[0]!;
    const { last_message } = await client.query({ "@type": "getChat", chat_id });
    const history = { chat_id, from_message_id: last_message!.id, offset: 0, limit: 20, only_local: false };
    const { messages } = await client.query({ "@type": "getChatHistory", ...history });
    const found = messages.find((one) => one!.interaction_info!.reply_info!.reply_count > 60)!;
    Object.assign(window, { post: found, told: 0 });
  });
});

afterEach(() => page.context().close());

const sheet = () => page.getByRole("dialog");

/** The answers to the post, over its channel. */
async function openSheet(): Promise<void> {
  await page.evaluate(() => {
    program.open("chat", { chatId: post.chat_id, title: "Slow Kitchen", messageId: post.id });
  });
  await page.getByRole("button", { name: "70 comments" }).first().click();
  await sheet().getByRole("article").nth(5).waitFor();
  await rest();
}

/** Others answer. */
const receive = (count: number) =>
  page.evaluate(async (all) => {
    const { client } = program.models!;
    const { chat_id, id: message_id } = post;
    const thread = { chat_id, message_id, from_message_id: 0, offset: 0, limit: 1 };
    const { messages } = await client.query({ "@type": "getMessageThreadHistory", ...thread });
    for (let number = 1; number <= all; number++) {
      const text = { "@type": "formattedText", text: `Number ${++told}`, entities: [] };
      const content = { "@type": "messageText", text };
      const message = { ...messages[0]!, id: messages[0]!.id + told * 2 ** 20, is_outgoing: false, content };
      program.tell({ "@type": "updateNewMessage", message });
    }
  }, count);

/** What stands in view, and where to a part of a pixel. */
const inView = () =>
  page.getByRole("article").evaluateAll((all) => {
    let scroller = all.at(-1)!.parentElement!;
    while (!/auto|scroll/.test(getComputedStyle(scroller).overflowY)) scroller = scroller.parentElement!;
    const { top, bottom } = scroller.getBoundingClientRect();
    return all.flatMap((answer) => {
      const box = answer.getBoundingClientRect();
      const isInView = scroller.contains(answer) && box.bottom > top && box.top < bottom;
      return isInView ? `${(box.top - top).toFixed(2)} ${answer.textContent}` : [];
    });
  });

const rest = () => page.waitForTimeout(700);

/** Turns the wheel over the answers. */
async function scroll(pixels: number): Promise<void> {
  await page.mouse.move(180, 500);
  await turnWheel(page, pixels);
  await rest();
}

it.each([
  ["at once", 40],
  ["in portions", 5],
])("who has the end before them sees where it begins when many answers come %s", async (_, portion) => {
  await openSheet();
  for (let count = 0; count < 40; count += portion) {
    await receive(portion);
    await page.waitForTimeout(150);
  }
  await rest();
  await sheet().getByText("New messages below").waitFor();
  const shown = await inView();
  const first = shown.findIndex((reply) => /Number 1$/.test(reply));
  expect(first).toBeLessThanOrEqual(1);
  expect(shown.at(-1)).toMatch(/Number \d$/);

  // They stand there now.
  await receive(5);
  await rest();
  expect(await inView()).toEqual(shown);
  await sheet().getByRole("button", { name: "Go to the newest messages" }).press("Enter");
  await expect.poll(async () => (await inView()).at(-1)).toMatch(/Number 45$/);
  // The button is gone, and the answers have the keyboard.
  await expect.poll(() => page.evaluate(() => document.activeElement!.localName)).toBe("section");
});

it("who reads further up stays there when others answer and older answers come, until they answer themselves", async () => {
  await openSheet();
  const above = () =>
    sheet()
      .getByRole("article")
      .first()
      .evaluate((answer) => answer.closest("section")!.scrollTop);
  await setAnswers(page, { getMessageThreadHistory: { takes: 1500 } });
  await scroll(-1700);
  const before = await inView();
  expect(await above()).toBeLessThan(1000);
  await receive(5);
  await expect.poll(above).toBeGreaterThan(1500);
  expect(await inView()).toEqual(before);

  await sheet().getByRole("textbox").fill("Mine was flat");
  await page.keyboard.press("Enter");
  await expect.poll(async () => (await inView()).at(-1)).toMatch(/Mine was flat$/);
});

it("what others comment below a post waits until the reader asks for it, or says something", async () => {
  await page.evaluate(() => program.open("channelPost", { chatId: post.chat_id, messageId: post.id }));
  await page.getByText("Does it work with rye?").first().waitFor();
  const banner = (count: number) => page.getByRole("button", { name: `${count} new message` });
  for (const [pixels, count, waiting] of [
    [100, 2, 2],
    [700, 5, 7],
  ] as const) {
    await scroll(pixels);
    const before = await inView();
    await receive(count);
    await banner(waiting).waitFor();
    expect(await inView()).toEqual(before);
  }
  await banner(7).click();
  await page.getByText("Number 7").waitFor();
  expect((await inView()).join()).toContain("Number 7");

  await receive(1);
  await banner(1).waitFor();
  await scroll(900);
  await page.getByPlaceholder("Comment").fill("Mine was flat");
  await page.keyboard.press("Enter");
  await expect.poll(async () => (await inView()).join()).toContain("Mine was flat");
  expect(await page.getByText("Number 8").count()).toBe(1);
  await banner(1).waitFor({ state: "detached" });
});

it("whoever is called away from an answer to a comment comes back to that", async () => {
  const open = () =>
    page.evaluate(() => program.open("channelPost", { chatId: post.chat_id, messageId: post.id }));
  await open();
  await page
    .getByRole("button", { name: /^Reply to / })
    .first()
    .click();
  const field = page.getByRole("textbox", { name: /^Reply to / });
  await field.fill("Not with rye");
  await page.evaluate(() => {
    const { chats, chatDeepLinks } = program.models!.openAccounts.active;
    const { chatId, title } = chats.list("main")[0]!;
    chatDeepLinks.openChat({ chatId, title });
  });
  await field.waitFor({ state: "detached" });
  await open();
  await expect.poll(() => field.inputValue()).toBe("Not with rye");

  // Who wrote nothing answers nobody.
  await field.fill("");
  await page.keyboard.press("Escape");
  await field.waitFor({ state: "detached" });
  await open();
  await page
    .getByRole("button", { name: /^Reply to / })
    .first()
    .waitFor();
  expect(await field.count()).toBe(0);
});
