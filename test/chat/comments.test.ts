import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { setAnswers } from "../chats/setAnswers.ts";

declare const program: Program;

let page: Page;

const openPost = async () => {
  await page.getByRole("button", { name: "2 comments" }).first().click();
  await page.getByPlaceholder("Comment").waitFor();
};

beforeEach(async () => {
  page = await openProgram({ simulator: { answers: {} } });
  await page.locator("nav button", { hasText: "Moments" }).click();
  await page.getByRole("button", { name: "Friends' Moments" }).click();
  await openPost();
  // The list of chats may still show it, too.
  await page.getByText("I walked over it this morning.").last().waitFor();
});

afterEach(() => page.context().close());

it("takes the next comment while it still finds out what the first one costs", async () => {
  await setAnswers(page, { getSupergroupFullInfo: { takes: 1500 } });
  const field = page.getByPlaceholder("Comment");
  await field.click();
  await page.keyboard.type("Who pays?");
  await page.keyboard.press("Enter");
  await page.keyboard.type("And when?");
  await page.keyboard.press("Enter");
  await page.keyboard.type("Any");
  expect(await field.inputValue()).toBe("Any");
  // They are seen all the time.
  for (const words of ["Who pays?", "And when?"]) await page.getByText(words).waitFor();
  const own = page.getByRole("listitem").filter({ hasText: "Mara" });
  await expect.poll(async () => (await own.allInnerTexts()).length).toBe(2);
  const [newest, older] = await own.allInnerTexts();
  expect([newest, older]).toEqual([
    expect.stringContaining("And when?"),
    expect.stringContaining("Who pays?"),
  ]);
  expect(await field.inputValue()).toBe("Any");
});

it("takes a comment before the others are there, and shows it at once", async () => {
  await page.getByRole("button", { name: "Back" }).last().click();
  await setAnswers(page, { getMessageThreadHistory: { takes: 30_000 } });
  await openPost();
  await page.getByPlaceholder("Comment").click();
  await page.keyboard.type("First!");
  await page.keyboard.press("Enter");
  await page.getByRole("listitem").filter({ hasText: "First!" }).waitFor({ timeout: 20_000 });
});

it("a comment that is deleted leaves the post in the feed as well", async () => {
  await page.getByPlaceholder("Comment").click();
  await page.keyboard.type("Never mind");
  await page.keyboard.press("Enter");
  await page.getByText("3 comments", { exact: true }).waitFor();
  const back = () => page.getByRole("button", { name: "Back" }).last().click();
  await back();
  const inFeed = page.getByRole("article").getByText("Never mind");
  await inFeed.waitFor();
  await page.evaluate(async () => {
    const { client } = program.models!;
    const { messages } = await client.query({ "@type": "searchMessages", query: "Never mind", limit: 1 });
    const { chat_id, id } = messages[0]!;
    await client.query({ "@type": "deleteMessages", chat_id, message_ids: [id], revoke: true });
  });
  await inFeed.waitFor({ state: "detached" });
  await page.getByRole("button", { name: "2 comments" }).first().waitFor();
  // The list of chats may still show it, too.
  await page.getByText("I walked over it this morning.").last().waitFor();
});
