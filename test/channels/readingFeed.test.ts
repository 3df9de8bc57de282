import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { turnWheel } from "../support/turnWheel.ts";

declare const program: Program;

let page: Page;

beforeEach(async () => {
  const storm = { updates: 0, kinds: ["updateNewMessage"] as const, chatIds: [0] };
  page = await openProgram({ simulator: { storm } });
  await page.evaluate(async () => {
    const { client, openAccounts } = program.models!;
    const { chat_ids } = await client.query({ "@type": "searchChats", query: "Community Garden", limit: 1 });
    Object.assign(program.simulator.storm!, { chatIds: chat_ids });
    program.open("topicChat", { chat: openAccounts.active.chats.find(chat_ids[0]!)! });
  });
  await page.getByRole("article").nth(2).waitFor();
});

afterEach(() => page.context().close());

const receive = (updates: number) =>
  page.evaluate(async (count) => {
    Object.assign(program.simulator.storm!, { updates: count });
    await program.models!.client.query({ "@type": "testGetDifference" });
  }, updates);

const unreadCount = () =>
  page.evaluate(async () => {
    const chat_id = program.simulator.storm!.chatIds![0]!;
    return (await program.models!.client.query({ "@type": "getChat", chat_id })).unread_count;
  });

/** What stands in view, and where to a part of a pixel; the edge of a post above it may peep in. */
const inView = () =>
  page.getByRole("article").evaluateAll((posts) => {
    const inset = 8;
    const { top, bottom } = posts[0]!.closest("section")!.getBoundingClientRect();
    return posts.flatMap((post) => {
      const box = post.getBoundingClientRect();
      return box.bottom > top + inset && box.top < bottom ? `${box.top.toFixed(2)} ${post.textContent}` : [];
    });
  });

it("nothing that comes moves or reads what stands above the reader, until they want to see it", async () => {
  await page.waitForTimeout(500);
  for (const [way, count, all] of [
    [0, 30, 30],
    [700, 5, 35],
    [0, 150, 185],
  ] as const) {
    await page.mouse.move(180, 400);
    if (way > 0) await turnWheel(page, way);
    await page.waitForTimeout(500);
    const before = await inView();
    const unread = await unreadCount();
    await receive(count);
    await page.getByRole("button", { name: `${all} new posts`, exact: true }).waitFor();
    expect(await inView()).toEqual(before);
    expect(await unreadCount()).toBe(unread + count);
  }
  await page.getByRole("button", { name: "185 new posts" }).click();
  await expect.poll(async () => (await inView())[0]).toContain("Number 149");
  await expect.poll(unreadCount).toBe(0);
  expect(await page.getByRole("button", { name: "new posts" }).count()).toBe(0);
});
